// NodeSettings.h: choices of nodes that stored graphs know by name.
#pragma once

namespace Zub
{

KNOWN_AS("Zub.GraphNodeTimeTimer+TimerType")
enum class TimerType { Once, Loop, PingPong };

KNOWN_AS("Zub.GraphNodeDebugLog+ErrorType")
enum class LogNodeType { Info, Warning, Error };

KNOWN_AS("Zub.GraphNodeUIEaseOffset+RelativeCoordinateType")
enum class RelativeCoordinateType {
    Screen,     ///< parts of the size of the element's root
    SizeSelf,   ///< parts of its own size
    SizeParent, ///< parts of its parent's size
    Pixels      ///< of the screen
};

/// What transitions of the interface tell each other. The events on wires are called like these.
enum class UITransitionEvent { None, OnShow, OnHide, OnComplete };

/// The classes of elements from which a transition can choose.
enum class UIElementType {
    UIElement,
    UIBorder,
    UIButton,
    UICanvas,
    UIControl,
    UIDecorator,
    UIDockPanel,
    UIDragControl,
    UIGameObject,
    UIGrid,
    UIImage,
    UIMesh,
    UIPanel,
    UIRoot,
    UIScrollViewer,
    UIStackPanel,
    UITabPanel,
    UITextBlock,
    UIUniformGrid,
    UIViewport3D,
    UIWrapPanel
};

} // namespace Zub
