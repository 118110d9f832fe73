// CharacterCombiner.h: makes one mesh of the parts of a figure, in patterns and colours that are drawn by lot.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class CharacterAtlas;
class Mesh;
class SkinnedMeshRenderer;

/// Stands in a part of a skin. The factory has it make the mesh, and then draws new looks for each figure that it hands out.
class CharacterCombiner final : public Component
{
    REFLECTED_OBJECT(CharacterCombiner)

public:
    struct BodyPart {
        REFLECTED(BodyPart)

        Ref<SkinnedMeshRenderer> skinnedMeshRenderer; ///< has its mesh and bones. Disabled, as the combined mesh takes its place
        std::string spriteName;                       ///< its pattern in the atlas. Without one, that part isn't seen
        std::string spriteOverlayName;                ///< the same for a second pattern above the first
        std::int32_t colorListIndex = -1;             ///< in colorLists; -1 for white
        Color color = Color::white;
    };

    Ref<CharacterAtlas> atlas;
    std::vector<std::string> colorLists; ///< of the atlas. Each figure gets one colour of each
    std::vector<BodyPart> bodyParts{1};  ///< the head is the first

    // What each part can get. Those of head and skin belong together, one by one
    std::vector<std::string> headSprites;
    std::vector<std::string> upperSprites;
    std::vector<std::string> upper2Sprites; ///< of figures with six parts
    std::vector<std::string> lowerSprites;
    std::vector<std::string> shoeSprites;
    std::vector<std::string> skinSprites;
    std::vector<std::string> overlaySprites; ///< above the second part of figures with five

    /// The bones are those of the rig's renderers.
    void BuildBaseMesh(const std::vector<SkinnedMeshRenderer*>& rig);
    /// Draws sprites for figures with five parts (head, upper, lower, shoes, skin) or six, which have a second upper one after the first.
    /// Others keep theirs.
    void Randomize();
    /// Shows what was drawn. The first call after a copy gives that a mesh of its own.
    void BuildMeshUVAndColors();
    /// Ends the mesh.
    void Cleanup();

    void WhenDestroyed() override { Cleanup(); }

private:
    Ref<Mesh> combinedMesh; ///< null on a copy that still shows that of the original
};
