/*
 * Plays the arena, a friendly match and ranked matches through the real screens, by taps on named
 * buttons and counted frames. Begin starts the game with a player whom Grow has led through twenty
 * battles, and leaves it at home with the popups closed; it has to run first, as it also sets the
 * shared player. Tap, WaitFor and WaitUntil advance the world until something appears, and Fight
 * lets the computer play one battle. The clock shared with the player moves only when a test sets
 * it, so stepping frames does not bring the end of a season nearer.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class ArenaGameTests
{
    /// <summary>
    /// MaxTaps bounds the taps that open chests, so a chest screen that never closes fails the test
    /// instead of hanging it.
    /// </summary>
    private const int Heroes = 5, Opponents = 3, DaysOfSeason = 7, MaxTaps = 40;

    private const string Machine = "belvoraOrdnanceBattery";

    private readonly TestClock _clock = new(new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc));
    /// <summary>
    /// Set by Grow while the game starts, so it is null until Begin has run.
    /// </summary>
    private LocalPlayer _player = null!;

    /// <summary>From the ranking button of home through a battle that the computer fights, to the chest at the end of the season. All by taps.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ASeasonGoesFromItsFirstBattleToItsReward()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var arena = Begin(world).pvpProgression;
        Tap(world, "UI/Home_Ranking");
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardElement>());
        Tap(world, "UI/PVP_Screen_Duels");
        // Both are read before the battle, as the checks after it compare with them: one token
        // less and another rating.
        var (rating, tokens) = (arena.GetActualRating(), arena.GetBattleTokenProgression().GetCurrentAmount());
        Tap(world, "UI/PVP_Screen_Fight");
        Tap(world, "UI/BattlePreviewPopup_Battle");
        Fight(world);
        Assert.Equal(tokens - 1, arena.GetBattleTokenProgression().GetCurrentAmount());
        WaitFor<PvpScreen>(world);
        Step(world, 60);
        Assert.Equal(Opponents, SceneObject.FindAll<PvpDuelElement>().Length);
        // The direction stays open, because the computer may win or lose the battle.
        Assert.NotEqual(rating, arena.GetActualRating());
        // Those who fought are proposed the next time.
        Assert.Equal(Heroes, Globals.Get().userProgression.UnitProgression.GetBattleLineup(UnitsDto.PVP_LINEUP_KEY)?.Length);

        // The season runs out while the arena's screen is open; the frames that follow give it
        // time to notice and show the popup.
        _clock.Now = _clock.Now.AddDays(DaysOfSeason);
        Step(world, 200);
        Assert.False(Assert.Single(SceneObject.FindAll<PvpSeasonEndPopup>()).IsHidden());
        Tap(world, "UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        Step(world, 30);
        // Each tap in the middle of the display is followed by 30 frames, one second of game time,
        // and the loop stops as soon as no chest screen is visible.
        for (var i = 0; i < MaxTaps && SceneObject.FindAll<KalnChestScreen>().Any(it => !it.IsHidden()); i++)
        {
            EventRouter.TapAt(Display.Size / 2);
            Step(world, 30);
        }
        Step(world, 60);
        // Nothing pending means that the popup and the chests have really claimed the end of the
        // season, not just been closed.
        Assert.Null(arena.GetPendingSeasonEnd());
        Assert.True(arena.GetTotalTrophies() > 0);
        Assert.Equal(Opponents, SceneObject.FindAll<PvpDuelElement>().Length);
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    [Fact, Trait("Category", "Slow")]
    public void AFriendlyMatchCostsAndChangesNothing()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var player = Begin(world);
        var arena = player.pvpProgression;
        // The task is not awaited, since its answer arrives while the world steps. Without it
        // there might be no latest opponents, whose first entry is needed below.
        _ = arena.RefreshPvpDataAsync();
        Step(world, 60);
        var before = (arena.GetActualRating(), arena.GetBattleTokenProgression().GetCurrentAmount());
        Globals.Get().menuSystems.viewCommandExecutor.ShowPlayerProfilePopup(arena.GetLatestOpponents()![0].opponent.userId!, "", AvatarData.CreateDefault());
        Step(world, 60);
        // The machine is first put among the pending unlocks and then unlocked with them, so that
        // the battle surely has one to offer and the switch to machines has something to show.
        player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, Machine, 1);
        player.UnitProgression.UnlockAllPendingUnits();
        Tap(world, "FriendlyMatch");
        WaitFor<KalnMainView>(world);
        var offered = SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode!.GetUnlockedUnits();
        Assert.Contains(Machine, offered);
        // Free places are filled in this order.
        Assert.Equal(offered.Select(player.UnitProgression.GetPowerForUnit).OrderDescending(), offered.Select(player.UnitProgression.GetPowerForUnit));
        // Whoever was only lifted stands there again when the machines are shown.
        Step(world, 60);
        var hud = SceneObject.FindAll<UnitDeploymentHud>().Single();
        var placed = hud.CurrentlyPlacedUnitModels().ConvertAll(unit => unit.Id);
        // A hero is lifted, not the machine, and the count drops by one. Switching to the machines
        // must put the hero back, so the ids are compared sorted: the places may differ, but
        // nobody may be missing or doubled.
        hud.PutUnitIntoHand(placed.First(id => id != Machine));
        Assert.Equal(placed.Count - 1, hud.CurrentlyPlacedUnitModels().Count);
        hud.HandleOnSwitchToMachinesOfWarUnitsTapped();
        Assert.Equal(placed.Order(), hud.CurrentlyPlacedUnitModels().Select(unit => unit.Id).Order());
        Fight(world);
        WaitFor<PageScreen>(world);
        // The arena is fetched again before the comparison, as it was before the first reading, so
        // a change that arrives with the answer would show.
        _ = arena.RefreshPvpDataAsync();
        Step(world, 60);
        Assert.Equal(ScreenType.Home, Globals.Get().menuSystems.navigation.GetCurrentScreen());
        Assert.Equal(before, (arena.GetActualRating(), arena.GetBattleTokenProgression().GetCurrentAmount()));
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    /// <summary>From the battle tab through the search for an opponent into a ranked match, which ends at once, and back to the event. All by taps but for the end.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData("duels", SyncPvpRuleSet.Territories, BattleEndReason.EnemyWon)]
    [InlineData("rivals", SyncPvpRuleSet.Boosts, BattleEndReason.PlayerWon)]
    public void ARankedMatchCostsATokenAndCountsInTheEvent(string liveEvent, SyncPvpRuleSet rules, BattleEndReason end)
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var player = Begin(world);
        // The event has to run before the game modes are opened, because its section there is what
        // gets tapped later.
        MadeUpPlayer.BeginLiveEvent(_player, liveEvent);
        Globals.Get().menuSystems.navigation.ToGameModes();
        Step(world, 60);
        // The event announces itself once.
        Globals.Get().menuSystems.liveEventInterstitialPopup.Try(it => it.AnimateHide());
        Step(world, 30);
        Tap(world, nameof(GameModeSyncPvpEventSection));
        var matches = player.SyncPvpProgression;
        int tokens = matches.GetStaminaProgression()!.GetCurrentAmount();
        // Nobody is found without a connection.
        var network = (SynchronousNetwork)LiveMatchServices.Of(Globals.Get()).SynchronousNetwork;
        // The same button is tapped without and then with a connection. The first tap must open no
        // preview, so the single popup found afterwards comes from the second.
        network.HandleOnConnectionStatusChanged(ConnectionStatus.NotConnected);
        Tap(world, "UI/SyncPvp_Ranked_Button");
        Step(world, 60);
        Assert.Empty(SceneObject.FindAll<SyncPvpBattlePreviewPopup>());
        network.HandleOnConnectionStatusChanged(ConnectionStatus.Connected);
        Tap(world, "UI/SyncPvp_Ranked_Button");
        Step(world, 60);
        var popup = Assert.Single(SceneObject.FindAll<SyncPvpBattlePreviewPopup>());
        // Where factions are at war, each brings a whole one.
        if (matches.IsFactionWar()) EventRouter.TapAt(popup.GetInChildren<SyncPvpFactionWidget>()[0].GetInChildren<Localize>()[0].RectTransform.OnScreen().Center);
        else foreach (HeroWidget hero in popup.GetInChildren<HeroWidget>().Take(matches.GetRequiredUnitAmount(rules))) EventRouter.TapAt(hero.RectTransform.OnScreen().Center);
        Step(world, 10);
        Tap(world, "Start");
        WaitFor<KalnMainView>(world);
        // Confirms that the event's rule set reached the battle, so each case of the theory really
        // plays its own rules.
        Assert.Equal(rules, Assert.IsType<SyncPvpGameModeSource>(SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode).Rules);
        // Both devices have to be ready.
        WaitUntil(world, () => matches.GetStaminaProgression()!.GetCurrentAmount() == tokens - 1);
        Step(world, 240);
        // The result is forced to the one of the case: the defeat leads on to winning points back,
        // the victory to the exact count of points.
        SceneObject.FindAll<KalnMainView>()[0].ProcessFinishBattle(end, isCheat: false);
        WaitUntil(world, () => SceneObject.FindAll<SyncPvpEventBattleEndScreen>().Any(it => !it.IsHidden()));
        Step(world, 150);
        Assert.True(matches.TryGetActiveLiveEvent(out _, out var module, out _));
        // What a defeat kept from the player can be won back.
        Assert.Equal(end == BattleEndReason.EnemyWon, matches.GetCurrentRedemptionPoolAmount() > 0);
        // The expected points are the most that a win can give, plus the extra of the first
        // allowed faction. Where no factions are given or the list is empty, the pattern does not
        // match and 0 is added.
        if (end == BattleEndReason.PlayerWon)
            Assert.Equal(matches.GetMaxPossiblePointsForWin(UnitRarity.Common) + (matches.GetAllowedFactions() is [var faction, ..] ? matches.GetExtraPointsForFaction(faction) : 0), module!.points);
        Tap(world, "Continue");
        WaitFor<SyncPvpEventScreen>(world);
        if (end == BattleEndReason.EnemyWon) WinBack(world, player);
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    /// <summary>The match that wins lost points back costs gems: once, however often somebody taps.</summary>
    private static void WinBack(World world, UserProgression player)
    {
        var (matches, purse) = (player.SyncPvpProgression, player.resourceProgression);
        int price = matches.GetRedemptionGemCost();
        Assert.True(price > 0);
        // Ten times the price leaves nine after one payment. Were both taps charged, eight would
        // remain; a purse for just one match could not show that.
        purse.SetResourceLocally(ResourceType.gems, 10 * price);
        Step(world, 60);
        Tap(world, "UI/SyncPvp_Redemption_Button");
        Step(world, 60);
        // Who fought last is proposed again.
        var pay = Assert.Single(SceneObject.FindAll<SyncPvpRedemptionGemsButton>(), it => it.ActiveAndEnabled);
        // The place is kept before the first tap, so the second hits the same spot even if the
        // button has gone by then. No frame passes between the two.
        var place = pay.RectTransform.OnScreen().Center;
        EventRouter.TapAt(place);
        EventRouter.TapAt(place);
        WaitFor<KalnMainView>(world);
        Assert.Equal(9 * price, purse.GetResourceAmount(ResourceType.gems));

        // Whoever closes the game over the message that the opponent has given up has won.
        Step(world, 240);
        Assert.True(matches.TryGetActiveLiveEvent(out _, out var module, out _));
        // The points are read while the match still runs, since the check at the end needs their
        // value from before the surrender.
        var (points, mode) = (module!.points, Assert.IsType<SyncPvpGameModeSource>(SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode));
        // Reports the surrender as the runner would. Ten frames later the world closes without
        // another tap, so the points must be credited without the message being confirmed.
        mode.GetSynchronousRunner().OnGameEnded!(true, GameEndedReason.Surrender);
        Step(world, 10);
        world.Close();
        Assert.True(world.HasQuit);
        Assert.True(module.points > points, $"{points} before, {module.points} after");
    }

    private static void WaitUntil(World world, Func<bool> isSo)
    {
        // One frame passes between two checks. The condition is asserted once more afterwards, so
        // a wait that ends without it fails here and not at some later step.
        Beside.Wait(isSo, () => Step(world, 1));
        Assert.True(isSo());
    }

    private UserProgression Begin(World world)
    {
        var content = GameContent.Load(Folders.Content);
        // The function given to Startup builds the player through Grow, so the content is already
        // adjusted when the game receives it.
        Startup.Begin(_ => (content, Grow(content))).Play();
        WaitFor<PageScreen>(world);
        Step(world, 60);
        // Heroes that grew last may have lifted the power level, which would be celebrated in between.
        MadeUpPlayer.Claim(Globals.Get().userProgression);
        // The bonus of the day came first.
        Globals.Get().menuSystems.viewCommandExecutor.ToHome(true);
        Step(world, 60);
        // So did what the game tells at home.
        Globals.Get().menuSystems.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        return Globals.Get().userProgression;
    }

    /// <summary>The computer plays for the player, and wins at the latest when that takes too long.</summary>
    private static void Fight(World world)
    {
        WaitFor<KalnMainView>(world);
        Step(world, 60);
        Tap(world, "StartBattleWithMachine");
        var view = SceneObject.FindAll<KalnMainView>()[0];
        // Five units that are not friends must stand there before the battle is left to the
        // computer, so the opponent has brought a full lineup.
        Assert.Equal(Heroes, view.GameViews.GetAllUnitViews().Count(unit => !unit.IsFriend));
        view.GameViews.SetAutoPlayEnabled(true);
        // 900 steps of 1/15 second make 60 seconds of battle, in steps twice as long as those of
        // Step. If no end screen is visible by then, the victory is forced, so the test does not
        // depend on how long the computer takes.
        for (var i = 0; i < 900; i++) world.Step(1 / 15f);
        if (SceneObject.FindAll<BattleEndScreen>().All(it => it.IsHidden())) view.ProcessFinishBattle(BattleEndReason.PlayerWon, isCheat: false);
        Step(world, 150);
        Assert.Single(SceneObject.FindAll<BattleEndScreen>());
        Tap(world, "Continue");
    }

    private LocalPlayer Grow(GameContent content)
    {
        // Lowers the requirement for ranked matches to power level 1. The content is changed
        // before the player is created from it.
        content.Config.globalValues.synchronousPvpUnlockRequirements = new() { ["PowerLevel"] = 1 };
        // Nobody explains the arena before the first tap.
        content.Config.globalValues.tutorial.AfterOpeningArena = null;
        var player = _player = new(content, null, new(Time: _clock));
        // It may have another event with ranked matches on that day.
        player.Services.localBackend!.LeaveCalendar();
        // The unlocked heroes are asked for again in each round, because what MadeUpPlayer.GoOn
        // does between battles may change them. Take allows for fewer than five.
        for (var i = 1; i <= 20; i++)
        {
            player.EndBattle(i, 3, false, player.Progression.UnitProgression.GetUnlockedUnitIds().Take(Heroes).ToDictionary(hero => hero, _ => 100), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        return player;
    }

    private static void WaitFor<T>(World world) where T : Behaviour
    {
        // Two frames pass before the first check, so that a load begun by the last tap can start.
        // Otherwise the wait could end at once on what was there before.
        Step(world, 2);
        Beside.Wait(() => !Loader.IsLoading() && SceneObject.FindAll<T>().Length > 0, () => Step(world, 1));
        Assert.True(SceneObject.FindAll<T>().Length > 0, $"there is no {typeof(T).Name}, but {string.Join(", ", SceneObject.FindAll<KalnClient.Screen>().Where(it => !it.IsHidden()).Select(it => it.GetType().Name))}");
    }

    private static void Tap(World world, string button)
    {
        // The name must match exactly and the button must be usable. It is searched anew at each
        // call, so a button that is replaced while waiting is still found.
        Button? Find() => SceneObject.FindAll<Button>().FirstOrDefault(it => it.SceneObject.Name == button && it.ActiveAndEnabled);
        Beside.Wait(() => Find() != null, () => Step(world, 2));
        Assert.True(Find() != null, $"{button} is not among {string.Join(", ", SceneObject.FindAll<Button>().Where(it => it.ActiveAndEnabled).Select(it => it.SceneObject.Name).Distinct())}");
        // The tap goes through the router at the button's place on the display, not to the button
        // itself. The 40 frames after it let the reaction play out before the caller looks.
        EventRouter.TapAt(Find()!.RectTransform.OnScreen().Center);
        Step(world, 40);
    }

    private static void Step(World world, int frames)
    {
        // A frame lasts 1/30 second, so 60 frames are two seconds of game time.
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
