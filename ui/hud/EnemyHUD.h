// EnemyHUD.h: what the HUD shows beside an enemy: his mark, who he is, and his health.
#pragma once

#include "flow/sessions/MissionOrder.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/hud/AimFade.h"

class AIBrain;
class Camera;
class UIBorder;
class UIGrid;
class UIImage;
class UIRoot;
class UITextBlock;
enum class TagType : std::int32_t;

/// Its root is an object below its own: it's switched off while there is nothing to show.
class EnemyHUD final : public Widget
{
    REFLECTED_OBJECT(EnemyHUD)

public:
    static constexpr int frameOrder = MissionOrder::hudMarkers;

    static Color TagColorFromTagType(TagType type);

    Ref<UIRoot> uiRoot; ///< without a camera of its own: it's as large as the marker
    Ref<UIGrid> uiGridParent;
    Ref<UIGrid> uiGridTagProgress; ///< while the scope rests on him
    Ref<UIImage> uiImageTagFillFG;
    Ref<UIGrid> uiGridTagged;
    Ref<UIGrid> uiGridTagBG; ///< points downwards, and at the screen's edge towards him
    Ref<UIImage> uiImageTagEnemyMain;
    Ref<UIImage> uiImageTagEnemy;
    Ref<UIImage> uiImageTagFriendly;
    Ref<UITextBlock> uiTextBlockScreenName;
    Ref<UIGrid> uiGridHealth;
    Ref<UIImage> uiImageHealthFill;
    Ref<UIBorder> uiBorderHealthBG;
    Color healthColorMax; ///< from 80 % on
    Color healthColorMid; ///< from 30 % on
    Color healthColorMin;

    /// From now on it follows that bone of his. The offset is in metres.
    void Attach(AIBrain& owner, Transform& at, Vector3 offset);
    /// Then it may follow somebody else.
    void Detach();
    /// Null if it's free.
    AIBrain* OwnerBrain() const { return ownerBrain; }

    /// Through which the player sees him now. Null for his own eyes.
    void SetCamera(Camera* camera);

    /// For how long the scope has rested on him, in seconds. It shows for that frame only.
    void UpdateScopeTagging(float tagTime, int frame);
    void SetTagged(bool tagged, TagType type);
    /// In each frame in which it is to show.
    void ShowIDText(std::string_view text);
    /// For a moment, as after a hit.
    void ForceHealthShow();

    void EachFrame() override;
    void EachFrameLate() override;

private:
    // Whether there is anything to show.
    bool UpdateTag();
    bool UpdateIDText();
    bool UpdateHealth();

    Ref<AIBrain> ownerBrain;
    Ref<Transform> attachTransform;
    Ref<Camera> seenBy;
    Vector3 transformOffset;
    int lastTaggingFrame = -1;
    float lastTaggingTime = 0;
    bool isTagged = false;
    bool hasHealthBar = false;      ///< whether it may ever show
    bool constrainToScreen = false; ///< it stays at the screen's edge when he leaves it
    bool isConstrained = false;     ///< it is there now
    float edgeAngle = 0;            ///< from where the mark points to there, in degrees
    float displayHealth = 1;        ///< from 0 to 1: it follows his health
    float healthBarDisplayTime = 0; ///< that is left, in real seconds
    AimFade idText;
};
