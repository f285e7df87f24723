/*
 * Fills the menus with invented data so that the survival screens can be looked at without
 * playing. Each entry of States first runs Begin, which sets up a made-up seasonal event and
 * returns its id; the entries for popups and the end screen then open them with that id. The
 * figures for the course and the result are built here by hand, so they need not agree with one
 * another as those of a real battle would.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Previews survival, from the page of the seasonal event to the result of a battle.</summary>
public sealed class SurvivalPage : MenuPage
{
    public const string Season = "Season", Experienced = "Season, after battles", Before = "Before the battle", Within = "While it goes on", End = "Its end";
    /// <summary>
    /// Serves both as the high score stored in the event and as the one shown during a battle, so
    /// the two previews agree.
    /// </summary>
    private const int Best = 2640;

    public override string Name => "survival";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Season, menus => Begin(menus)),
        (Experienced, menus => Begin(menus, isExperienced: true)),
        (Before, menus => menus.viewCommandExecutor.ShowSurvivalBattlePreviewPopup(Begin(menus), null)),
        (Within, menus => ShowCourse(menus, Begin(menus))),
        (End, menus => ShowEnd(menus, Begin(menus, isInBattle: true))),
    ];

    /// <summary>
    /// The event must be begun before its id is read, because the id is taken with Value and would
    /// throw if there were none. With isInBattle the event page is not opened, so the end screen is
    /// not reached through it.
    /// </summary>
    private LiveEventId Begin(MenuSystems menus, bool isExperienced = false, bool isInBattle = false)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "season", 2);
        var liveEvent = Player.Progression.SeasonalEventProgression.GetLiveEventId()!.Value;
        if (isExperienced)
        {
            // The page is opened here before the module is read and again below, so the second
            // opening comes after the high score, shield and boosts have been set.
            menus.viewCommandExecutor.ToSeasonalEvent(true);
            var module = Player.Progression.LiveEventsProgression.GetLiveEvent(liveEvent)!.GetComponent<SurvivalEventModuleData>()!;
            (module.highScore, module.reinforcementShield, module.boosts) = (Best, 60, new() { [ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS] = 3 });
        }
        if (!isInBattle) menus.viewCommandExecutor.ToSeasonalEvent(true);
        return liveEvent;
    }

    /// <summary>Shows a state in which the first three waves and the fifth are beaten, and half of the fourth.</summary>
    private static void ShowCourse(MenuSystems menus, LiveEventId liveEvent)
    {
        var (player, survival) = (menus.Player, menus.Player.LiveEventsSurvivalModuleProgression);
        var (set, config) = (survival.GetCurrentBattleSet(liveEvent)!, survival.GetSurvivalConfig(liveEvent)!);
        // Indexes count from 0: waves 0, 1, 2 and 4 have their whole army killed, wave 3 its first
        // three units, and later waves nobody.
        var waves = set.waves.Select((wave, i) => new KalnBattle.WaveState { UnitsKilled = i is < 3 or 4 ? [.. wave.army!] : i == 3 ? [.. wave.army!.Take(3)] : [] }).ToList();
        menus.survivalPreview.Get()!.Show(new SurvivalBattlePreviewPopup.InBattleViewData(
            liveEvent, WavesBattleQuery.GetUiSurvivalWaveState(set, config, player.UnitProgression, player.LootProgression, waves), 1120, Best, ViewCommandExecutor.GetMostPoints(set, config),
            config.pctOfMaxScoreToShowIfNoHighScore, 5, _ => { }));
    }

    private static void ShowEnd(MenuSystems menus, LiveEventId liveEvent)
    {
        SurvivalScoreUIBreakdown scores = new();
        // The number of kills falls while their points rise: wave 0 has 5 kills of 22, wave 3 has
        // 4 of 40 and wave 4 has 3 of 46. Integer division gives the steps 5, 5, 4, 4, 3.
        for (var wave = 0; wave < 5; wave++)
        {
            for (var i = 0; i < 5 - wave / 2; i++) scores.Add(ScoreEventType.Kill, wave, "grukksNpc1Zibb:6", 22 + wave * 6, 22 + wave * 6);
            // The last wave gets no entry for skipped turns. Waves 0 and 2 get one of 0 points,
            // waves 1 and 3 one of 100, so both cases can be seen.
            if (wave < 4) scores.Add(ScoreEventType.SkipTurns, wave, null, wave % 2 * 100, 0);
        }
        // The first two heroes live and the others are dead. XpBefore equals XpAfter, so the bars
        // have no distance to cover although 40 XP are reported.
        var heroes = menus.Player.UnitProgression.GetUnlockedUnits().Take(5)
            .Select((unit, i) => new UnitEndResult { UnitId = unit.Id, UnitModel = unit, TotalXpGained = 40, XpBefore = unit.GetXp(), XpAfter = unit.GetXp(), IsDead = i > 1 });
        menus.BattleMenus.ShowSurvivalBattleEndScreen(
            liveEvent, ([.. heroes], null), new()
            {
                Rewards = [new() { Reward = Reward.ForTieredRewardPoints("season", 20), Source = LootSource.SurvivalMedalBronze },
                    new() { Reward = Reward.ForTieredRewardPoints("season", 30), Source = LootSource.SurvivalMedalSilver }],
            }, 860,
            scores.Waves.Sum(wave => wave.Total), scores, () => { }, () => { }, false, []);
    }
}
