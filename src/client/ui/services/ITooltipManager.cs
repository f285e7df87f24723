using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Shows tooltips beside the objects that they explain. A new tooltip closes the others; a second one for the same object only closes the first. The arrow's position is the edge of the tooltip that points to the object. An object within a tooltip opens its own on top of it.
/// </summary>
public partial interface ITooltipManager
{
    void ShowBattlePreviewPopup_EnemyInfo(SceneObject source, IUnitModel unit, int? killPointAmount);
    void ShowBattlePreviewPopup_Info(SceneObject source, ArrowPosition arrowPosition);
    void ShowCampaignEventBattlePreviewPopup_Info(
        SceneObject source, ArrowPosition arrowPosition, CampaignEventsProgressPointsConfigEntryDto pointsConfig, CampaignBattleType battleType);
    void ShowHeroGrid(SceneObject source, ArrowPosition arrowPosition, TooltipManager.UnitGridRow[] rows);
    void ShowWaveInfo(SceneObject source, ArrowPosition arrowPosition, WaveState waveState);
    void ShowItemInfo(SceneObject source, ArrowPosition arrowPosition, IItemModel item);
    void ShowTitle(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleCallback callback, bool useOldText);
    void ShowDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowDescriptionCallback callback);
    void ShowTitle_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleInfoCallback callback);
    void ShowTitleDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionCallback? callback);
    void ShowTitleDescriptionText(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextCallback callback);
    void ShowTitleDescriptionText_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextInfoCallback callback);
    void ShowTitleDescription_InfoInTop(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoCallback callback);
    void ShowTitleDescription_InfoInTopAndBottom(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoInTopAndBottomCallback callback);
    void ShowDoubleTitleDescription(SceneObject source, ArrowPosition arrowPosition, ShowDoubleTitleDescriptionCallback callback);

    /// <param name="replaceExistingTooltip">Whether open tooltips are closed; otherwise the new one lies on top of them.</param>
    void ShowDynamicTooltip(SceneObject? source, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, bool replaceExistingTooltip);

    /// <summary>Shows a tooltip for a part of an object, such as a word.</summary>
    /// <param name="place">The rectangle of the part, in pixels.</param>
    /// <param name="onHide">Called when this tooltip closes.</param>
    DynamicTooltip ShowDynamicTooltip(SceneObject source, Rect place, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, Action<DynamicTooltip>? onHide);
    void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks);

    /// <param name="untilExcluding">A tooltip that stays open with those below it; null to close all.</param>
    void HideCurrentTooltips(DynamicTooltip? untilExcluding, bool invokeOnTooltipsClosedOnceCallbacks);
    bool IsSameTooltipShowing(SceneObject? source);
    bool IsAnyTooltipOpen();

    /// <summary>Adds a callback for the next time when all tooltips are closed. It is called once.</summary>
    void AddTooltipClosedOnceListener(Action callback);
}
