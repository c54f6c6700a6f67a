#pragma once
#include <vector>

#include "engine/pictures/picture.h"

// A stretched picture in pieces: its borders keep their width, what lies between them is stretched.
struct PicturePiece {
  Box at;    // in the stretched picture, in drawing units from its lower left
  Box part;  // the share of the picture that is drawn there
};

// Up to nine pieces for a picture with borders, else one. Where the size is less than the borders, they shrink.
void CutIntoPieces(const Picture& picture, Vec2 size, std::vector<PicturePiece>& pieces);
// Keeps what lies inside `kept`, which is given like PicturePiece::at.
void CropPieces(const Box& kept, std::vector<PicturePiece>& pieces);
// Leaves out what is empty in the drawing, and so isn't on its sheet.
void KeepInk(const Picture& picture, std::vector<PicturePiece>& pieces);
