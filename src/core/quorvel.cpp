#include "core/quorvel.h"

Facade Quorvel;

bool IsEnglish() { return Quorvel.Language == GameLanguage::EN; }
