#pragma once

#include "asset_tree.h"
#include "bundles.h"

namespace pack {

/// Reports every template, table and clip that names a picture, template, text, sound or row which does not
/// exist. Returns which assets the templates need.
Uses CheckReferences(const AssetTree& assets, Faults& faults);

}  // namespace pack
