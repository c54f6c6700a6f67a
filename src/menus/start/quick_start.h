#pragma once

// A developer's short way into a place (--scene): the root of the game without the title before it, and somebody to
// play it with, the last character or a new one.
void QuickStart();
