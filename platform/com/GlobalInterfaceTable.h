#pragma once

namespace com {

class ApartmentState;

// Forgets the entries for objects of an apartment that ends.
void DropFromInterfaceTable(const ApartmentState& apartment);

}  // namespace com
