/*
 * Supplies the result screens for event battles, waves and the treasure beach, and passes the
 * outcome of a battle to them. Each menu property creates its menu on first use and keeps it,
 * together with a callback that gives the screen the player's progressions. The Show methods then
 * fetch the screen from the menu and fill it, turning the end reason into a plain won flag where
 * the screen wants one. Survival takes another way and leaves the display to a command.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

// What follows the battles of events, waves and the treasure beach
public sealed partial class BattleMenus
{
    /// <summary>
    /// The backing field is filled once, so later reads return the same menu. The callback reads
    /// the progressions from Player when it is run, not when the property is read.
    /// </summary>
    public IMenu<LinearHeroEventBattleEndScreen> linearHeroEventBattleEnd => field ??= menus.CreateMenuExternally<LinearHeroEventBattleEndScreen>(screen => screen.Init(
        Player.LinearHeroEventProgression.GetBattleTokenProgression(), Player.FeatureUnlocker, Player.LinearHeroEventProgression, Player.LiveEventsProgression, Player.HeroReleaseEventProgression,
        Player.BattlePassProgression, Player.adsProgression));

    public IMenu<LegendaryEventBattleEndScreen> legendaryEventBattleEnd => field ??= menus.CreateMenuExternally<LegendaryEventBattleEndScreen>(screen => screen.Init(
        Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.LegendaryEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker));

    public IMenu<MachinesOfWarEventBattleEndScreen> machinesOfWarBattleEnd => field ??= menus.CreateMenuExternally<MachinesOfWarEventBattleEndScreen>(screen => screen.Init(
        Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.LootProgression, Player.FeatureUnlocker));

    public IMenu<SurvivalBattleEndScreen> survivalBattleEnd => field ??= menus.CreateMenuExternally<SurvivalBattleEndScreen>(screen => screen.Initialize(
        Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker, Player.LiveEventsStaminaProgression));

    public IMenu<WavesBattleEndScreen> wavesBattleEnd => field ??= menus.CreateMenuExternally<WavesBattleEndScreen>(screen => screen.Init(
        Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker));

    public IMenu<TreasureBeachBattleEndScreen> treasureBeachBattleEnd => field ??= menus.CreateMenuExternally<TreasureBeachBattleEndScreen>(screen => screen.Init(
        Player.TreasureBeachProgression.GetBattleTokenProgression(), Player.FeatureUnlocker, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression));

    public void ShowLinearHeroEventBattleEnd(
        List<UnitEndResult> unitsResults, LootResult rewards, int stars, bool didWin, bool hasLightningVictory,
        int? turnsNeededForLightningVictory, LinearHeroEventBattleEndScore score, Action onClose, Action onRetry, List<AModifier> modifiers) =>
        linearHeroEventBattleEnd.Get()!.Show(
            unitsResults, rewards, stars, didWin, hasLightningVictory, turnsNeededForLightningVictory, score, onClose, onRetry, modifiers);

    /// <summary>
    /// The end reason goes to the screen unchanged, together with the states of the waves, while
    /// ShowWavesBattleEnd reduces it to won or not won.
    /// </summary>
    public void ShowLegendaryEventBattleEnd(
        BattleEndReason playerEndReason, List<WaveState> waveStates, LegendaryEventCompleteLocationBreakdown breakdown,
        List<UnitEndResult> unitsResults, List<LegendaryEventObjective> objectives, Action onScreenClosed, List<AModifier> modifiers) =>
        legendaryEventBattleEnd.Get()!.Show(objectives, breakdown, playerEndReason, unitsResults, waveStates, onScreenClosed, modifiers);

    /// <summary>
    /// The order of the two indexes matters: this method takes the node or battle first and the
    /// tier second, but GetBattleConfig wants the tier first. Both are ints, so the compiler
    /// wouldn't notice a swap.
    /// </summary>
    public void ShowMachinesOfWarBattleEnd(
        int nodeOrBattleIndex, int tierIndex, int starsEarned, bool hasLightningVictory, BattleEndReason battleEndResult,
        (List<UnitEndResult>, UnitEndResult?) unitsResults, List<UnitModelWithHealth> enemyUnits,
        UnitModelWithHealth enemyMachineOfWarUnit, LootResult rewards, bool canRetry, Action onEndBattle, Action onRetryAfterDefeat, List<AModifier> modifiers)
    {
        // Campaign may be null, and then only the result is shown.
        menus.Campaign?.HandleBattleEnded();
        // An end reason other than PlayerWon counts as not won. The lightning value comes from the
        // battle's configuration even if the player missed it, and is null if there is no
        // configuration. Distinct is needed because ToDictionary throws on a repeated key: heroes
        // with the ids A, A and B give two entries, each with the enhancements for that id.
        machinesOfWarBattleEnd.Get()!.Show(new(
            battleEndResult == BattleEndReason.PlayerWon, hasLightningVictory, Player.MachinesOfWarEventProgression.GetBattleConfig(tierIndex, nodeOrBattleIndex)?.lightningVictory, unitsResults, enemyUnits,
            enemyMachineOfWarUnit,
            rewards, starsEarned, canRetry, onRetryAfterDefeat, onEndBattle, modifiers,
            unitsResults.Item1.Select(hero => hero.UnitId).Distinct().ToDictionary(id => id, Player.MachinesOfWarEventProgression.GetEnhancementsForUnit)));
    }

    /// <summary>
    /// The command is built with the callbacks and the score breakdown, and gets the units, loot
    /// and scores only in Execute. Nothing else is prepared here.
    /// </summary>
    public void ShowSurvivalBattleEndScreen(
        LiveEventId? liveEventId, (List<UnitEndResult>, UnitEndResult?) unitsResults, LootResult lootResult, int lastHighScore, int newScoreWithoutAchievements,
        SurvivalScoreUIBreakdown scoreBreakdown, Action onEndBattle, Action onRetry, bool canRetry, List<AModifier> modifiers) =>
        new ShowSurvivalEventBattleEndScreenCommand(menus, liveEventId, scoreBreakdown, onEndBattle, onRetry).Execute(unitsResults, lootResult, lastHighScore, newScoreWithoutAchievements, canRetry, modifiers);

    /// <summary>
    /// Hands over the list inside rewards, not the LootResult itself, so rewards must not be null
    /// even if nothing was won.
    /// </summary>
    public void ShowWavesBattleEnd(
        BattleEndReason playerEndReason, List<WaveState> waveStates, List<UnitEndResult> unitsResults, LootResult rewards, Action onScreenClosed, List<AModifier> modifiers) =>
        wavesBattleEnd.Get()!.Show(playerEndReason == BattleEndReason.PlayerWon, unitsResults, waveStates, rewards.Rewards, onScreenClosed, modifiers);

    public void ShowTreasureBachBattleEnd(
        TreasureBeachEndResult treasureBeachEndResult, List<UnitEndResult> unitsResults, Action onScreenClosed, Action onRetry, List<AModifier> modifiers) =>
        treasureBeachBattleEnd.Get()!.Show(treasureBeachEndResult, unitsResults, onScreenClosed, onRetry, modifiers);

    /// <summary>Highlights the button to end the turn when all present enemies are beaten and the player waits for the next wave.</summary>
    public void HighlightEntTurnButton() => kalnGameHud.Try(hud => hud.SetChangeTurnReminderVisibility(true));
}
