/*
 * Opens the survival popup before and during a battle, and starts the battles. For an event the
 * path leads from ShowSurvivalBattlePreviewPopup over the popup's button to the local Start, and
 * from there to StartLiveEventSurvivalBattle, which lets CreateSurvivalBattle gather the data and
 * hands it to the match. CreateSurvivalBattle gets the player as a parameter and needs no menus.
 * It also makes battles out of a test set, which have no event, best score or boosts.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Survival battles, the endless battles of seasonal events
public sealed partial class ViewCommandExecutor
{
    /// <summary>The points for a set of battles that a developer tries without an event.</summary>
    private const int PointsPerRoundOfTests = 16, PointsPerSkippedTurnOfTests = 100;

    private ILiveEventsSurvivalModuleProgression Survival => menus.Player.LiveEventsSurvivalModuleProgression;

    // The preview of a battle, also during the battle

    public void ShowSurvivalBattlePreviewPopup(LiveEventId liveEventId, InitialScreenAfterLoading? initialScreenAfterLoading)
    {
        // The event has to be started before its tokens are counted.
        menus.Player.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
        // Without a battle set or a config nothing opens, and the player stays where they are.
        if (Survival.GetCurrentBattleSet(liveEventId) is not { } battleSet || Survival.GetSurvivalConfig(liveEventId) is not { } config) return;
        var (popup, units) = (menus.survivalPreview.Get()!, menus.Player.UnitProgression);
        popup.Show(new SurvivalBattlePreviewPopup.ViewData(
            liveEventId, IsOnlineOnly: true, config, WavesBattleQuery.GetUiSurvivalWaveState(battleSet, config, units, menus.Player.LootProgression), Survival.GetHighscore(liveEventId),
            Survival.GetAllowedUnits(config, battleSet).Count, Start, anchor => menus.TooltipManager.ShowCharacterRestrictionWithDisallowedFaction(
                anchor, units, battleSet.disallowedFactions ?? [], ArrowPosition.Down, config.featuredHeroId is { } hero ? [hero] : null, excludeMachinesOfWar: true)));

        // The popup calls this on a tap and tells of missing tokens when it returns false.
        bool Start()
        {
            // Asked again at the tap, as the tokens may have changed while the popup was open.
            // Returning before the popup is hidden leaves it there for the message. Without a
            // stamina progression the battle may start.
            if (Survival.GetStaminaProgression(liveEventId)?.CanSpendDefaultAmount() == false) return false;
            popup.ImmediatelyHide();
            StartLiveEventSurvivalBattle(liveEventId, null, initialScreenAfterLoading);
            return true;
        }
    }

    /// <summary>
    /// Fills the same popup from the running battle: the state's waves are passed along, so that
    /// defeats and kills show. The number of fighters counts living heroes only, while the grid
    /// behind it lists the living, those still to be drafted and the defeated.
    /// </summary>
    public void ShowSurvivalBattleInfoPopup(int currentEnemyTurn, SurvivalBattleData battleData, WavesBattleQuery wavesBattleQuery, int score)
    {
        var (state, config) = (wavesBattleQuery.GetWavesBattleState(), battleData.SurvivalBattleConfigDto);
        menus.survivalPreview.Get()!.Show(new SurvivalBattlePreviewPopup.InBattleViewData(
            battleData.LiveEventId, WavesBattleQuery.GetUiSurvivalWaveState(battleData.BattleSetConfig, config, menus.Player.UnitProgression, menus.Player.LootProgression, state.Waves), score,
            battleData.LastHighScore, battleData.MaxScore, config.pctOfMaxScoreToShowIfNoHighScore, state.Heroes.Count(hero => hero.IsAlive), anchor => menus.TooltipManager.ShowHeroGrid(
                anchor, ArrowPosition.Down,
                [
                    Heroes("FightingUnitsTitle", state.Heroes.Where(hero => hero.IsAlive).Select(hero => hero.UnitId), true), Heroes("RemainingUnitsTitle", state.RemainingDraftableHeroes, true),
                    Heroes("DefeatedUnitsTitle", state.Heroes.Where(hero => !hero.IsAlive).Select(hero => hero.UnitId), false),
                ])));

        // The title is only the end of the term. The level is taken off each unit id before it
        // goes into the grid.
        static TooltipManager.UnitGridRow Heroes(string title, IEnumerable<string> units, bool isAlive) => new(
            text => text.Show("UI/WavesGameMode_BattlePreviewPopup_Ingame_Tooltip_" + title),
            [.. units.Select(unit => new DynamicTooltipUnitGrid.UnitData(UnitNamingConventions.GetUnitIdWithoutLevel(unit), isAlive))]);
    }

    // Starting a battle

    public void StartLiveEventSurvivalBattle(LiveEventId? liveEventId, string? testBattleSetId, InitialScreenAfterLoading? initialScreenAfterLoading)
    {
        // If no battle can be made, no match starts and the way back from it is left alone too.
        if (CreateSurvivalBattle(menus.Player, liveEventId, testBattleSetId) is not { } battle) return;
        menus.Battles!.StartSurvivalMatch(battle);
        // Changes the screen to return to only if the caller named one.
        if (initialScreenAfterLoading is { } screen) menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(screen, null, preceedMetaPopups: true);
    }

    /// <param name="liveEventId">The event; null for a set of battles that a developer tries.</param>
    /// <returns>Null when there is no such battle.</returns>
    public static SurvivalBattleData? CreateSurvivalBattle(UserProgression player, LiveEventId? liveEventId, string? testBattleSetId)
    {
        var survival = player.LiveEventsSurvivalModuleProgression;
        // Without an event the test set is used, with a config made from it. With an event,
        // testBattleSetId is not looked at.
        if (liveEventId is not { } id)
            return survival.GetTestBattleSet(testBattleSetId) is not { } test ? null : Create(test, CreateTestConfig(test));
        if (survival.GetCurrentBattleSet(id) is not { } battleSet || survival.GetSurvivalConfig(id) is not { } config) return null;
        var boosts = survival.GetBoosts(id).GetValueOrDefault(ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS);
        // Create gives zeros for all that belongs to an event, and these values replace them. A
        // battle from a test set keeps the zeros. Missing scores, shields or boosts become 0 here
        // as well.
        return Create(battleSet, config) with
        {
            LastHighScore = survival.GetHighscore(id) ?? 0, ReinforcementShields = survival.GetReinforcementShieldInfo(id)?.Count ?? 0, ReinforcementShieldPct = survival.GetReinforcementShield(id) ?? 0,
            FeaturedHeroBoostPct = boosts?.OfType<SurvivalBoostStatPct>().FirstOrDefault()?.GetTotalIncrease() ?? 0, FeaturedHeroStatOverrides = survival.GetFeaturedHeroStatOverrides(id),
        };

        // GetMostPoints gives the end of the score bar: kills and army scores of all waves, plus
        // the round of the last wave times the points per skipped turn. Waves worth 100 and 150, a
        // last round of 10 and 20 points per turn give 250 + 200 = 450.
        SurvivalBattleData Create(BattleSetConfigDto battleSet, SurvivalEventModuleData.SurvivalConfigDto config) => new(
            config, battleSet, survival.GetAllowedUnits(config, battleSet).ConvertAll(unit => unit.Id), survival.GetUnlockedUnits(config).ConvertAll(unit => unit.Id), LastHighScore: 0,
            GetMostPoints(battleSet, config), ReinforcementShields: 0, ReinforcementShieldPct: 0, FeaturedHeroBoostPct: 0, liveEventId, null);
    }

    /// <summary>The points for defeating all waves and for calling each wave as early as possible.</summary>
    internal static int GetMostPoints(BattleSetConfigDto battleSet, SurvivalEventModuleData.SurvivalConfigDto config) =>
        battleSet.waves.Sum(wave => (wave.army ?? []).Sum(id => config.scorePerKill?.GetValueOrDefault(id) ?? 0) + (wave.armyScore ?? 0))
        + (battleSet.waves.LastOrDefault()?.round ?? 0) * config.scorePerTurnSkipped;

    /// <summary>
    /// Makes up the points for a set without an event from the round in which each wave comes, so
    /// later enemies are worth more.
    /// </summary>
    private static SurvivalEventModuleData.SurvivalConfigDto CreateTestConfig(BattleSetConfigDto battleSet)
    {
        // One value for each unit id. A unit in several waves keeps that of the last one in the
        // list: with rounds 2 and 5 it is first 32, then 80, and each kill of it brings 80.
        Dictionary<string, int> scores = [];
        foreach (var wave in battleSet.waves)
            foreach (var id in wave.army ?? []) scores[id] = wave.round * PointsPerRoundOfTests;
        return new() { startRarity = Rarity.Common, featuredHeroId = "sarmaMarrec", scorePerTurnSkipped = PointsPerSkippedTurnOfTests, scorePerKill = scores };
    }
}
