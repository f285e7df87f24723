/*
 * Turns a finished survival battle into the data of the result screen and answers the taps made
 * there. Execute makes one row per wave and hands over this object as the receiver for both the
 * screen and its rows. Buttons come back through OnContinue and OnRetry, which lead to the actions
 * given at construction, and rows through OnScoreEventClicked.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the result of a survival battle, wave by wave, and continues from there.</summary>
public sealed class ShowSurvivalEventBattleEndScreenCommand(MenuSystems menus, LiveEventId? liveEventId, SurvivalScoreUIBreakdown scoreBreakdown, Action onEndBattle, Action onRetry)
    : SurvivalBattleEndScreen.ICallbacks, SurvivalBattleEndAchievementWidget.ICallbacks
{
    /// <param name="highScore">The best score before this battle.</param>
    public void Execute(
        (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult lootResult, int highScore, int newScoreWithoutAchievements, bool canRetry, List<AModifier> modifiers) =>
        menus.BattleMenus.survivalBattleEnd.Get()?.Show(new(
            liveEventId, "", highScore, newScoreWithoutAchievements, newScoreWithoutAchievements,
            scoreBreakdown.Waves.ConvertAll(wave => new SurvivalBattleEndAchievementWidget.ViewData(this, $"wave_{wave.Index}", title => KalnLocalization.Survival.WaveTitle(title, wave.Index), wave.Total, wave.Index)),
            unitsResults, lootResult, canRetry, this, modifiers));

    public void OnContinue() => onEndBattle();

    public void OnRetry(Vector3 position)
    {
        // Without a live event a retry needs no tokens; with one, it goes on only if that event
        // has a stamina progression.
        if (liveEventId is not { } liveEvent) onRetry();
        else if (menus.Player.LiveEventsSurvivalModuleProgression.GetStaminaProgression(liveEvent) is { } tokens)
        {
            // If the tokens do not suffice, the screen stays open and a message appears at the
            // button.
            if (tokens.CanSpendDefaultAmount())
            {
                menus.BattleMenus.survivalBattleEnd.Hide();
                onRetry();
            }
            else menus.FlyoutManager?.ShowGenericMessage("UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout", position);
        }
    }

    public void OnScoreEventClicked(SceneObject tooltipAnchor, SurvivalBattleEndAchievementWidget.ViewData viewData)
    {
        // With five waves, index 4 is the last to open a tooltip.
        if (viewData.Index < scoreBreakdown.Waves.Count)
            menus.TooltipManager?.ShowDynamicTooltip(
                tooltipAnchor, ArrowPosition.Up, KalnLocalization.Tooltips.SurvivalBattleEndScoreBreakdown(scoreBreakdown.Waves[viewData.Index]), replaceExistingTooltip: true);
    }
}
