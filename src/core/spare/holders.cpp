/*
 * Lists the fields of components that mainly hold data and references. The one step taken here is
 * PolygonMesh2D finding its collider.
 */
#include "core/spare/holders.h"

#include "engine/physics/collider.h"

DESCRIBE(PolygonMesh2D, Component) { FIELDS(pathIndex, zPosition) }
DESCRIBE(BindingController, Component) {
  FIELDS(UpKey, DownKey, LeftKey, RightKey, Shortcut1, Shortcut2, Shortcut3, Shortcut4, Shortcut5, AttackText,
         InventoryText, QuestText, RelationText, CraftText, MapText, RecentlyText, ReloadText, AcceptText,
         settingKeyType)
}
DESCRIBE(InputSaveManager, Component) {}
DESCRIBE(RPSet, Component) { FIELDS(RP) }
DESCRIBE(Carrier, Component) { FIELDS(Hud) }
DESCRIBE(ApplyBlurBG, Component) { FIELDS(IgnoreCanvas, Blur, GrayFade, Tile, SSTexture, MipMapBias, Fillter) }
DESCRIBE(MaxLevelShowFX, Component) { FIELDS(PlayerPreview, MaxLevelFX) }
// A plain struct, not a component, hence RECORD; PossibleScene keeps a list of them in Warps.
RECORD(WarpingPossiblePoint) { FIELDS(PreviousScene, Doors) }
DESCRIBE(PossibleScene, Component) { FIELDS(Warps) }

// polygon isn't among the described fields and is empty until this runs.
void PolygonMesh2D::started() { polygon = Get<PolygonCollider>(); }
