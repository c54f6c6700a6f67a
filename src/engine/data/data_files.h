#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/data.h"

// The files of the game's data folder. Paths are given from there: "scenes/home.json".
namespace DataFiles {
std::string Path(const std::string& file);
void SetFolder(std::string folder);  // tests bring their own
bool Exists(const std::string& file);
std::vector<std::string> Below(const std::string& folder);  // all files in it, from there, in stable order
std::unique_ptr<Data> Load(const std::string& file);        // none, and an error in the log, when it isn't readable
void Mistake(const std::string& file, int line, const std::string& what);
int Mistakes();  // told so far in this folder, each counted once

// Whoever reads a file, or the files of a folder ("animations/"), names it here with a function that reads all of them
// and tells every mistake:
//   static const bool kindsAreChecked = DataFiles::AddReader("kinds.json", [] { Kinds::Get(); });
bool AddReader(std::string path, void (*readAll)());
int CheckAll();  // has everything read, also reports what nobody reads, and returns the number of mistakes
}  // namespace DataFiles
