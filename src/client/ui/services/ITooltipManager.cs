using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Opens tooltips beside what they explain. Each closes those that are open, and a second one for the same object only closes the first.
/// The arrow names the edge of the tooltip that points at the object. What lies in a tooltip opens its own on top of that.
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

    /// <param name="replaceExistingTooltip">Otherwise it comes on top of those that are open.</param>
    void ShowDynamicTooltip(SceneObject? source, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, bool replaceExistingTooltip);

    /// <summary>For a part of an object, such as a word.</summary>
    /// <param name="place">In pixels.</param>
    /// <param name="onHide">Told when this one goes.</param>
    DynamicTooltip ShowDynamicTooltip(SceneObject source, Rect place, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, Action<DynamicTooltip>? onHide);
    void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks);

    /// <param name="untilExcluding">Stays open, with those below it. None closes all.</param>
    void HideCurrentTooltips(DynamicTooltip? untilExcluding, bool invokeOnTooltipsClosedOnceCallbacks);
    bool IsSameTooltipShowing(SceneObject? source);
    bool IsAnyTooltipOpen();

    /// <summary>Called once, when all tooltips close next.</summary>
    void AddTooltipClosedOnceListener(Action callback);
}
