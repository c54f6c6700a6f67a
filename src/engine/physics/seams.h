#pragma once

class b2Contact;

// Ground is built of many pieces. Where two meet, the hidden side of the next one would catch every foot and wheel that
// sinks in by a hair; contacts with such sides are left out.
namespace Seams {
bool IsHidden(b2Contact& contact);
}
