using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Opens tooltips beside what they explain. Each closes those that are open, and a second one for the same object only closes the first.
/// The arrow names the edge of the tooltip that points at the object.
/// </summary>
public partial interface ITooltipManager
{
    void ShowBattlePreviewPopup_EnemyInfo(SceneObject source, IUnitModel unit, int? killPointAmount);
    void ShowBattlePreviewPopup_Info(SceneObject source, ArrowPosition arrowPosition);
    void ShowHeroGrid(SceneObject source, ArrowPosition arrowPosition, TooltipManager.UnitGridRow[] rows);
    void ShowItemInfo(SceneObject source, ArrowPosition arrowPosition, IItemModel item);
    void ShowTitle(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleCallback callback, bool useOldText);
    void ShowDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowDescriptionCallback callback);
    void ShowTitle_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleInfoCallback callback);
    void ShowTitleDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionCallback callback);
    void ShowTitleDescriptionText(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextCallback callback);
    void ShowTitleDescriptionText_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextInfoCallback callback);
    void ShowTitleDescription_InfoInTop(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoCallback callback);
    void ShowTitleDescription_InfoInTopAndBottom(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoInTopAndBottomCallback callback);
    void ShowDoubleTitleDescription(SceneObject source, ArrowPosition arrowPosition, ShowDoubleTitleDescriptionCallback callback);

    /// <param name="replaceExistingTooltip">Otherwise it comes on top of those that are open.</param>
    void ShowDynamicTooltip(SceneObject source, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, bool replaceExistingTooltip);
    void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks);
    bool IsSameTooltipShowing(SceneObject source);
    bool IsAnyTooltipOpen();

    /// <summary>Called once, when all tooltips close next.</summary>
    void AddTooltipClosedOnceListener(Action callback);
}
