/*
 * Plays through the arena: duels, ranking, seasons, chests and live matches, against a made-up
 * server whose answers arrive when the test lets them. Begin opens a state of the page and Answer
 * settles what is under way. A check placed between an action and the next Answer therefore sees
 * the page while it still waits. Tests that need a certain moment either change the progression
 * directly or travel in time, and then see whether the screen follows. Values such as gems, tokens
 * and opponents are read beforehand, as the progression and the Opponents property give the
 * present state at each call.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>
/// The trait lets a test run pick or leave out this class by its category.
/// </summary>
[Trait("Category", "Slow")]
public sealed class PvpScreenTests : IDisposable
{
    /// <summary>
    /// As many opponents as the duel page offers at a time.
    /// </summary>
    private const int Shown = 3;

    private readonly World _world = new(new(540, 960));
    private readonly PvpPage _page = new();

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// For tests that start from a finished page. Whoever wants to see it still loading has to
    /// cause a new request afterwards.
    /// </summary>
    private MenuSystems Begin(string state)
    {
        var menus = _page.Begin(state);
        Answer();
        return menus;
    }

    /// <summary>The server's answers, and whatever takes a moment after them.</summary>
    private void Answer()
    {
        // One answer can start the next request or an animation, so settling once is not enough.
        // Eight rounds of 0.2 make 1.6 seconds for the world.
        for (var i = 0; i < 8; i++)
        {
            _page.Player.Services.Settle();
            _world.Wait(0.2f);
        }
    }

    /// <summary>
    /// Searched anew at each use, in the order in which the cards are found. A test that compares
    /// must keep the earlier array.
    /// </summary>
    private static string?[] Opponents => [.. SceneObject.FindAll<PvpDuelElement>().Where(it => it.ActiveAndEnabled).Select(it => it.GetEncounter().opponentId)];

    [Fact]
    public void OtherOpponentsCostGemsAndBattlesTokens()
    {
        var menus = Begin(PvpPage.Duels);
        var (arena, resources) = (menus.Player.pvpProgression, menus.Player.resourceProgression);
        var (before, gems) = (Opponents, resources.GetResourceAmount(ResourceType.gems));
        Assert.Equal(Shown, before.Distinct().Count());
        _world.Tap("UI/PVP_Screen_OtherOpponents");
        Answer();
        // The price is taken once for the whole set of opponents, not for each of them.
        Assert.Equal(gems - arena.GetRefreshOpponentsCost(), resources.GetResourceAmount(ResourceType.gems));
        Assert.Equal(Shown, Opponents.Length);
        Assert.NotEqual(before, Opponents);

        // All tokens are spent, so that the tap on Battle at the end has nothing to pay with.
        arena.GetBattleTokenProgression().Spend(arena.GetBattleTokenProgression().GetCurrentAmount());
        var (units, machine) = (menus.Player.UnitProgression, "belvoraOrdnanceBattery");
        _page.Player.Data.units.AddUnit(machine);
        // The unit was put straight into the data, which the open page does not hear of by itself
        // in this test.
        menus.Refresh();
        // The power beside the own line-up counts it.
        Assert.Contains(SceneObject.FindAll<PvpDuelScreen>()[0].GetInChildren<Image>(), it => it.Sprite == RewardWidget.PictureOf(machine));
        _world.Tap("UI/PVP_Screen_Fight");
        // Machines fight on both sides.
        Assert.Contains(menus.pvpBattlePreviewPopup.Get()!.GetInChildren<TextLabel>(), it => it.Text == Numbers.Write(arena.GetBattleLineup().Append(machine).Sum(units.GetPowerForUnit)));
        _world.Tap("UI/BattlePreviewPopup_Battle");
        // The preview is still open, so the battle did not begin without a token.
        Assert.False(menus.pvpBattlePreviewPopup.Get()!.IsHidden());
    }

    /// <summary>Somebody may have played on another device meanwhile.</summary>
    [Fact]
    public void AnAnswerWithTheSameOpponentsAlsoTellsTheVictories()
    {
        var menus = Begin(PvpPage.Duels);
        var (arena, opponents) = (menus.Player.pvpProgression, Opponents);
        var before = Count();
        arena.AddUnclaimedVictory();
        // Adding and claiming raises the visible victories in the progression alone. The screen
        // hears of it only through the next line.
        arena.ClaimAllVictories();
        // The same opponents are handed in again. A screen that stopped there because nothing is
        // new would keep showing the old count.
        menus.pvpScreen.Get()!.UpdatePvpEncounters(arena.GetLatestOpponents());
        Assert.Equal(opponents, Opponents);
        Assert.NotEqual(before, Count());

        static string Count() => string.Join(' ', SceneObject.FindAll<PvpTierProgressBar>()[0].GetInChildren<TextLabel>().Select(label => label.Text));
    }

    [Fact]
    public void TheLargestCardBringsMostOfThoseWhoAreNotStronger()
    {
        var player = Begin(PvpPage.Duels).Player;
        // Opponents differ from set to set, so the rule is tried on four of them.
        for (var i = 0; i < 4; i++)
        {
            var cards = SceneObject.FindAll<PvpDuelElement>().Where(it => it.ActiveAndEnabled).ToList();
            var own = player.pvpProgression.GetBattleLineup().Sum(player.UnitProgression.GetPowerForUnit);
            var beatable = cards.ConvertAll(card => card.GetEncounter()).FindAll(it => PvpDuelElement.GetPower(it, player) <= own);
            var best = cards.MaxBy(card => card.RectTransform.SizeDelta.X)!.GetEncounter();
            // Gains are compared and not cards, because two may gain the same. With beatable
            // opponents worth 8 and 12 the widest card must bring 12, even if a stronger one would
            // bring 20. If all are stronger, the set says nothing about this rule.
            if (beatable.Count > 0) Assert.Equal(beatable.Max(it => it.ratingGain), best.ratingGain);
            _world.Tap("UI/PVP_Screen_OtherOpponents");
            Answer();
        }
    }

    /// <summary>Nobody stands there twice, the player stands there once, and lines tell who rises.</summary>
    [Fact]
    public void TheRankingShowsWhereThePlayerStands()
    {
        var menus = Begin(PvpPage.Ranking);
        var rows = SceneObject.FindAll<PvpLeaderboardElement>();
        Assert.Single(rows, row => row.IsPlayer);
        Assert.Contains(SceneObject.FindAll<PvpLeagueChangeStyle>(), it => it.ActiveAndEnabled);
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardDividerElement>());
        // The list has scrolled to the player's row.
        Taps.Buttons("UI/PVP_Screen_SeasonRewards").First().Clicked.Send();
        _world.Wait();
        Assert.NotEmpty(SceneObject.FindAll<SeasonRewardElement>());
        Assert.False(menus.seasonRewardsPopup.Get()!.IsHidden());
    }

    [Fact]
    public void WhatALiveMatchCannotDoYetIsSaidThere()
    {
        Begin("Live matches");
        var screen = SceneObject.FindAll<SyncPvpEventScreen>()[0];
        // Looked at beforehand, so that the words found later come from the flyout.
        Assert.DoesNotContain(Said(), it => it == "UI/ComingSoon");
        screen.ShowComingSoonFlyout(screen.SceneObject);
        _world.Wait(0.2f);
        Assert.Contains(Said(), it => it == "UI/ComingSoon");

        static IEnumerable<string?> Said() => SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term);
    }

    /// <summary>It falls back at noon and at midnight.</summary>
    [Fact]
    public void ThePriceOfWinningPointsBackFollowsTheTime()
    {
        var menus = Begin("Live matches");
        var matches = menus.Player.SyncPvpProgression;
        matches.CheatSetRedemptionPool(10);
        // The tier is put back first, so that the price read next is the low one.
        matches.CheatResetRedemptionTokenPurchaseTier();
        var cheap = matches.GetRedemptionGemCost();
        Assert.True(matches.TryGetVisibleLiveEvent(out _, out var module, out _));
        // One less in the tier raises the price. The button shows it after the refresh.
        module!.redemption.tokenPurchaseTier.currentAmount--;
        menus.Refresh();
        _world.Wait();
        var dear = matches.GetRedemptionGemCost();
        Assert.Equal((true, false), (IsSaid(dear), IsSaid(cheap)));
        // No refresh follows this time. The button has to notice within 1.2 seconds that the tier
        // has filled up again.
        module.redemption.tokenPurchaseTier.lastUpdateAt = "0";
        _world.Wait(1.2f);
        Assert.Equal((false, true), (IsSaid(dear), IsSaid(cheap)));

        static bool IsSaid(int price) => Taps.Buttons("UI/SyncPvp_Redemption_Button").First().GetInChildren<TextLabel>().Any(it => it.Text == Numbers.Write(price));
    }

    /// <summary>Others go on fighting while the page is open.</summary>
    [Fact]
    public void TheRankingOfLiveMatchesIsFetchedWheneverItIsOpened()
    {
        Begin("Live matches");
        // What the opening of the page has asked for is finished here, so the ranking that appears
        // later belongs to the tab.
        Answer();
        var screen = SceneObject.FindAll<SyncPvpEventScreen>()[0];
        screen.GetInChildren<UI_Tabs>()[0].SetActiveTab(1);
        // Empty right after the tab was opened: the places are fetched now and not kept from
        // before.
        Assert.Empty(screen.GetInChildren<LiveEventLeaderboardTop3Widget>());
        Answer();
        Assert.NotEmpty(screen.GetInChildren<LiveEventLeaderboardTop3Widget>());
    }

    /// <summary>Who rises need not hear of those who fall.</summary>
    [Theory, InlineData(0, 20, "Up"), InlineData(15, 20, "Up Down"), InlineData(30, 60, "Up Down")]
    public void LinesStandBetweenThoseWhoRiseStayAndFall(int own, int shown, string lines)
    {
        var menus = Begin(PvpPage.Ranking);
        var (arena, ranking) = (menus.Player.pvpProgression, SceneObject.FindAll<PvpLeaderboardScreen>()[0]);
        // The limits are changed in the league's own configuration object, from which the ranking
        // is drawn in the call below.
        var league = arena.GetPvpLeagueConfigData(arena.GetCurrentSeason()!.GetLeagueIndex())!;
        (league.overPositionPromoted, league.underPositionDemoted) = (10, 40);
        ranking.UpdateFromLeaderboards(
            new() { topPlayersLocalGroup = [.. Enumerable.Range(0, shown).Select(it => new PvpLeaderboardPlayerDto { position = it, displayName = $"{it}", avatar = AvatarData.CreateDefault(), isPlayer = it == own })] }, new() { topPlayers = [] });
        _world.Wait();
        // The rows are read as children of the list, because their order is what counts. Hidden
        // ones and the league's element are left out, so that players and lines remain.
        var rows = ranking.GetInChildren<PvpLeaderboardElement>().First().Transform.Parent!.Where(it => it.SceneObject.ActiveSelf && it.Get<PvpLeaderboardLeagueElement>() == null).ToList();
        List<string> found = [];
        foreach (var (index, row) in rows.Index())
        {
            if (row.Get<PvpLeaderboardDividerElement>() == null) continue;
            var line = row.SceneObject.GetInChildren<Localize>()[0].Term!.Contains("Up") ? "Up" : "Down";
            found.Add(line);
            // This is the number of players above the line. The line itself is already in found,
            // so the count less one is the number of earlier lines. With 60 players the lower line
            // has index 42 and is the second: 42 - 2 + 1 = 41, for positions 0 to 40. With 20
            // players it stands behind the last one, at 21 - 2 + 1 = 20.
            Assert.Equal(line == "Up" ? 10 : Math.Min(41, shown), index - found.Count + 1);
        }
        // At position 0 of 20 the player rises and sees one line. From position 15 or 30 both are
        // shown.
        Assert.Equal(lines, string.Join(' ', found));
    }

    [Theory, InlineData(12_344), InlineData(123_455), InlineData(1_234_567_889)]
    public void LongRanksHaveRoom(int position)
    {
        Begin(PvpPage.Ranking);
        var ranking = SceneObject.FindAll<PvpLeaderboardScreen>()[0];
        ranking.UpdateFromLeaderboards(
            new() { topPlayersLocalGroup = [new() { position = position, displayName = "", avatar = AvatarData.CreateDefault(), isPlayer = true }] }, new() { topPlayers = [] });
        _world.Wait();
        var rank = ranking.GetInChildren<PvpLeaderboardElement>().First(it => it.IsPlayer && it.ActiveAndEnabled).GetInChildren<TextLabel>()[0];
        // Positions count from 0 and ranks from 1, so 12,344 is written as rank 12,345.
        Assert.Equal(Numbers.Write(position + 1), rank.Text);
        // At least 1 proves that something was drawn, and the width of the label is the most it
        // may take.
        Assert.InRange(rank.DrawnSize.X, 1, rank.RectTransform.Rect.Width);
    }

    [Fact]
    public void NamesBehindTheTopTenStandBelowEachOther()
    {
        var popup = Begin(PvpPage.Ranking).pvpHallOfFamePopup.Get()!;
        // Places 1, 12 and 1,234,568: one of the top ten and two behind it whose numbers differ
        // much in length.
        popup.Show([.. new[] { 0, 11, 1_234_567 }.Select(position => new PvpTrophyLeaderboardPlayerDto { position = position, displayName = "", avatar = AvatarData.CreateDefault() })]);
        _world.Wait();
        var rooms = popup.GetInChildren<PvpLeaderboardElement>().Select(it => it.GetInChildren<TextLabel>()[0].RectTransform.Rect.Width).ToArray();
        Assert.Equal(3, rooms.Length);
        Assert.True(rooms[0] < rooms[1]);
        // The room for the rank must not depend on its digits, or the names beside it would begin
        // at different places.
        Assert.Equal(rooms[2], rooms[1]);
    }

    [Fact]
    public void WhoeverComesBackSeesTheRankingAsItIsNow()
    {
        var menus = Begin(PvpPage.Ranking);
        // The ranking is emptied by hand. Rows can then only come back if the return fetches it
        // again.
        SceneObject.FindAll<PvpLeaderboardScreen>()[0].UpdateFromLeaderboards(new(), new() { topPlayers = [] });
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        menus.viewCommandExecutor.ToPvp(true, true);
        Answer();
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardElement>());
    }

    /// <summary>As after a season's reward. Until then there would be an empty page.</summary>
    [Fact]
    public void ARankingThatIsFetchedAnewSaysSo()
    {
        var menus = Begin(PvpPage.Ranking);
        menus.pvpScreen.Get()!.RefreshLeaderboardsIfOpen();
        // Called before any answer is let in, so the page is drawn while the new ranking is still
        // on its way.
        menus.pvpScreen.Get()!.ShowSeasonRunning();
        Assert.Contains(Said(), it => it == "UI/LiveEventLeaderboard_Loading");
        Answer();
        Assert.DoesNotContain(Said(), it => it == "UI/LiveEventLeaderboard_Loading");
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardElement>());

        static IEnumerable<string?> Said() => SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term);
    }

    [Fact]
    public void ARankingThatDidNotComeIsAskedForAgain()
    {
        var menus = Begin(PvpPage.Duels);
        _page.MadeUp.Server.Mood = ServerMood.Refuses;
        _world.Tap("UI/PVP_Screen_Ranking");
        // The popup waits for the same request, which is about to be refused. It must close, or it
        // would go on loading over the error.
        menus.pvpHallOfFamePopup.Get()!.ShowLoading();
        Answer();
        Assert.True(menus.pvpHallOfFamePopup.Get()!.IsHidden());
        Assert.Empty(SceneObject.FindAll<PvpLeaderboardElement>());
        Assert.Contains(SceneObject.FindAll<LoadingView>(), it => it.ActiveAndEnabled && it.GetStatusLabelTerm() == "UI/PvP_Screen_ServerError");
        // The server answers again before the retry, so the same button now leads to the ranking.
        _page.MadeUp.Server.Mood = ServerMood.Answers;
        _world.Tap("UI/LoadingView_Retry");
        Answer();
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardElement>());
    }

    [Fact]
    public void WhoeverTriesAgainSeesThatItIsTried()
    {
        var menus = Begin(PvpPage.Duels);
        _page.MadeUp.Server.Mood = ServerMood.Refuses;
        menus.pvpScreenStateMachine.OnRetryConnectionTapped();
        Answer();
        // The first retry is refused again and the second succeeds. After both taps the error has
        // to vanish before the answer is there, or nobody could tell that anything is happening.
        for (var i = 0; i < 2; i++)
        {
            Assert.Contains("UI/PvP_Screen_ServerError", Said());
            if (i == 1) _page.MadeUp.Server.Mood = ServerMood.Answers;
            _world.Tap("UI/LoadingView_Retry");
            Assert.DoesNotContain("UI/PvP_Screen_ServerError", Said());
            Answer();
        }
        Assert.Equal(Shown, Opponents.Length);

        static IEnumerable<string?> Said() => SceneObject.FindAll<LoadingView>().Where(it => it.ActiveAndEnabled).Select(it => it.GetStatusLabelTerm());
    }

    /// <summary>The second tap lands on what has just opened.</summary>
    [Fact]
    public void TwoQuickTapsBeginNoDuel()
    {
        var menus = Begin(PvpPage.Duels);
        var tokens = menus.Player.pvpProgression.GetBattleTokenProgression();
        var before = tokens.GetCurrentAmount();
        EventRouter.TapAt(Taps.Buttons("UI/PVP_Screen_Fight").First().RectTransform.OnScreen().Center);
        // Four steps of a thirtieth are about 0.13 seconds, as between two quick taps.
        for (var i = 0; i < 4; i++) _world.Step(1 / 30f);
        var battle = Taps.Buttons("UI/BattlePreviewPopup_Battle").First();
        // The tap goes to the place on the screen and not to the button, so whatever keeps it from
        // too early a tap takes part.
        EventRouter.TapAt(battle.RectTransform.OnScreen().Center);
        Assert.False(menus.pvpBattlePreviewPopup.Get()!.IsHidden());
        // An open preview alone would not tell whether the tap was paid for, so the tokens are
        // compared as well.
        Assert.Equal(before, tokens.GetCurrentAmount());
    }

    [Fact]
    public void NobodyPaysForADuelWhenTheSeasonHasEndedMeanwhile()
    {
        var menus = Begin(PvpPage.Duels);
        var (arena, preview) = (menus.Player.pvpProgression, menus.pvpBattlePreviewPopup.Get()!);
        _world.Tap("UI/PVP_Screen_Fight");
        // The preview was opened in time and the season ends behind it, a minute ago. The check
        // must therefore happen at the tap on Battle.
        _page.Player.TravelTo(arena.GetCurrentSeason()!.GetSeasonEndOn().AddMinutes(1));
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.False(preview.IsHidden());
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/BattleEndScreen_Pvp_SeasonOver");
    }

    /// <summary>While a scene is loaded less time passes for the game than for the device, and for what comes in.</summary>
    [Fact]
    public void OpponentsWhoComeWhileThePageOpensCoverNoTab()
    {
        var menus = Begin(PvpPage.Duels);
        // The opponents are taken away, so that the page has to receive them anew when it opens.
        menus.pvpScreen.Get()!.UpdatePvpEncounters(null);
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        // Slowed to a fifth, an opening that follows the game's clock is still under way when the
        // answers come in.
        Clock.Scale = 0.2f;
        menus.viewCommandExecutor.ToPvp(true, false);
        _world.Wait(0.1f);
        Answer();
        _world.Wait(4);
        Assert.Equal(Shown, Opponents.Length);
        // A tap by the world has to reach the tab. If a card lay over it the ranking would not
        // open and the last check would fail.
        _world.Tap("UI/PVP_Screen_Ranking");
        Answer();
        Assert.NotEmpty(SceneObject.FindAll<PvpLeaderboardElement>());
    }

    /// <summary>The chest of a filled tier comes by itself, once.</summary>
    [Fact]
    public void AFilledTierOpensItsChest()
    {
        var menus = Begin(PvpPage.Duels);
        var arena = menus.Player.pvpProgression;
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        for (var i = 0; i < 2; i++) arena.AddUnclaimedVictory();
        // Makes sure that two victories fill the tier. Otherwise no chest would be due and the
        // test would fail for another reason.
        Assert.True(arena.HasUnclaimedTierUpReward());
        menus.viewCommandExecutor.ToPvp(true);
        Answer();
        Assert.False(menus.chestScreen.Get()!.IsHidden());
        // The number of taps a chest needs is left open. The limit of 40 ends the loop if the
        // chest does not close, and the check behind it then fails.
        for (var i = 0; i < 40 && !menus.chestScreen.Get()!.IsHidden(); i++)
        {
            EventRouter.TapAt(Display.Size / 2);
            _world.Wait();
        }
        Assert.True(menus.chestScreen.Get()!.IsHidden());
        Assert.False(arena.HasUnclaimedTierUpReward());
        // What is shown has caught up with what was won, so the same victories do not fill the
        // tier a second time.
        Assert.Equal(arena.GetActualVictories(), arena.GetVisibleVictories());
        Assert.Equal(Shown, Opponents.Length);
    }

    [Fact]
    public void WhoeverHasWonAllChestsIsPromisedNoFurtherOne()
    {
        var menus = Begin(PvpPage.Duels);
        var arena = menus.Player.pvpProgression;
        Assert.Empty(Terms("UI/PVP_Screen_TierInfo_All"));
        // The visible victories grow only when they are claimed, so each pass adds one and claims
        // it. A filled tier is claimed with its reward and the others plainly. Without either the
        // loop would not end.
        while (arena.GetVisibleVictories() < arena.GetCurrentSeason()!.GetMaxVictoriesInLeagueTiers())
        {
            arena.AddUnclaimedVictory();
            if (arena.HasUnclaimedTierUpReward()) arena.ClaimTierUpReward();
            else arena.ClaimAllVictories();
        }
        menus.Refresh();
        _world.Wait();
        Assert.Single(Terms("UI/PVP_Screen_TierInfo_All"));
        Assert.Contains(SceneObject.FindAll<PvpRewardElement>(), it => it.ActiveAndEnabled && it.Current == PvpRewardElement.State.Checked);

        static IEnumerable<Localize> Terms(string term) => SceneObject.FindAll<Localize>().Where(it => it.Term == term);
    }

    /// <summary>
    /// Inactive is dull but not faded, Active is bright, and both Checked and Missed are bright at
    /// half strength. The tick is what tells a reward that was won from one that was missed.
    /// </summary>
    [Theory]
    [InlineData(PvpRewardElement.State.Inactive, 1, false, false), InlineData(PvpRewardElement.State.Active, 1, true, false)]
    [InlineData(PvpRewardElement.State.Checked, 0.5f, true, true), InlineData(PvpRewardElement.State.Missed, 0.5f, true, false)]
    public void ARewardShowsWhetherItCanBeHad(PvpRewardElement.State state, float alpha, bool isBright, bool isTicked)
    {
        var element = PvpRewardElement.Create(new SceneObject("Row", typeof(RectTransform)), 100);
        // The picture is put in white before the state is set, so that a change of its colour can
        // be seen.
        var icon = Parts.Picture(Sprite.White, element.IconLocator, Align.MiddleCenter, 0, 0, 100, 100);
        element.SetState(state);
        // The icon is itself an Image, so more than one that is switched on means that the tick is
        // there too.
        Assert.Equal((alpha, isBright, isTicked), (element.GetInChildren<CanvasGroup>()[0].Alpha, icon.Color == Color.White, element.GetInChildren<Image>(inactive: false).Length > 1));
    }

    [Fact]
    public void BetweenTwoSeasonsNobodyCanFightAndBothTabsTellWhenTheNextOneBegins()
    {
        var menus = Begin(PvpPage.Between);
        Assert.Empty(Taps.Buttons("UI/PVP_Screen_Fight"));
        // Exactly one, here and after the change of tab: the notice must be there for both and not
        // be doubled by the second.
        Assert.Single(SceneObject.FindAll<PvpSeasonEnding>());
        _world.Tap("UI/PVP_Screen_Ranking");
        Answer();
        Assert.Single(SceneObject.FindAll<PvpSeasonEnding>());

        // Also behind the reward, before anybody has asked for a ranking.
        var arena = menus.Player.pvpProgression;
        _page.Player.TravelTo(arena.GetCurrentSeason()!.GetNextSeasonStartOn().AddMinutes(1));
        Answer();
        // The next season should have begun by the clock, but the reward of the last one is still
        // waiting, and this step comes before it.
        Assert.Equal(PvpSeasonCycleStep.PendingSeasonEndReward, arena.GetSeasonCycleStep());
        // Opened directly, without a tap that would have asked for a ranking first.
        menus.pvpScreen.Get()!.ShowPanel(1);
        Assert.Single(SceneObject.FindAll<PvpSeasonEnding>());
    }

    [Fact]
    public void WhoeverComesBackBetweenTwoSeasonsFindsTheTabThatWasSeenLast()
    {
        var menus = Begin(PvpPage.Between);
        _world.Tap("UI/PVP_Screen_Ranking");
        Answer();
        menus.navigation.ToGameModes();
        Answer();
        menus.viewCommandExecutor.ToPvp(false);
        Answer();
        var screen = menus.pvpScreen.Get()!;
        Assert.True(screen.IsLeaderboardTabOpen());
        // The open page and the marked tab are two things, and both must be right after the
        // return.
        Assert.Equal(1, screen.GetInChildren<UI_Tabs>()[0].CurrentTab);
    }

    [Fact]
    public void TheBattleTabHearsOfANewSeasonByItself()
    {
        var menus = Begin(PvpPage.Between);
        var arena = menus.Player.pvpProgression;
        menus.navigation.ToGameModes();
        Answer();
        _page.Player.TravelTo(arena.GetCurrentSeason()!.GetNextSeasonStartOn().AddMinutes(1));
        // The clock alone does not move the season on. The progression stays at the old step until
        // it has fetched something.
        Assert.Equal(PvpSeasonCycleStep.DidEnd, arena.GetSeasonCycleStep());
        // Nobody taps anything. Within these 11 seconds the game has to ask by itself, though the
        // arena is not open.
        _world.Wait(11);
        Answer();
        Assert.NotEqual(PvpSeasonCycleStep.DidEnd, arena.GetSeasonCycleStep());
    }

    /// <summary>Many ask at the same moment, and the places take a while to be counted.</summary>
    [Theory]
    [InlineData(3, 2.5f, true), InlineData(10, 44, true), InlineData(int.MaxValue, 44, false)]
    public void ASeasonThatIsStillBeingCountedIsAskedForAgainAfterPauses(int fetchesNeeded, float enough, bool endsInNewSeason)
    {
        var menus = Begin(PvpPage.Duels);
        var arena = TestDouble.New<SeasonBeingCounted>(it => it.FetchesNeeded = fetchesNeeded);
        // A state machine of its own, joined to the real screen and to the double, so that the
        // number of fetches can be laid down.
        PvpScreenStateMachine page = new();
        page.Init(menus.viewCommandExecutor, menus.pvpScreen, arena.Object);
        page.OnShowPvpScreen();
        _world.Wait(enough);
        // The first half of the measure: after this time the season must still be unfinished, so
        // asking in quick succession fails here. For 3 fetches the third has to come between 2.5
        // and 4.5 seconds.
        Assert.Equal(PvpSeasonCycleStep.DidEnd, arena.GetSeasonCycleStep());
        _world.Wait(2);
        Assert.Equal(endsInNewSeason, arena.GetSeasonCycleStep() == PvpSeasonCycleStep.Running);
        // If the counting does not end, the page gives up and offers a single button to try again.
        // After a success there is none.
        Assert.Equal(endsInNewSeason ? 0 : 1, Taps.Buttons("UI/LoadingView_Retry").Count());
    }

    /// <summary>
    /// Here the season moves on after a number of fetches and not after a time, so the moment of
    /// the change shows how often the page has asked.
    /// </summary>
    public class SeasonBeingCounted : TestPvpProgression
    {
        public int FetchesNeeded;

        public new PvpSeasonCycleStep GetSeasonCycleStep() => FetchesNeeded > 0 ? PvpSeasonCycleStep.DidEnd : PvpSeasonCycleStep.Running;

        public new Task<FetchResult<PvpData>> RefreshPvpDataAsync()
        {
            // Counted before the answer is made, so the step is already the new one when the last
            // needed fetch comes back.
            FetchesNeeded--;
            return base.RefreshPvpDataAsync();
        }
    }

    /// <summary>The way has not been seen before either: what waits on it is claimed first.</summary>
    [Fact]
    public void WhoeverComesForARewardSeesTheWayToTheNextOne()
    {
        var menus = Begin(PvpPage.Duels);
        MadeUpPlayer.WinBattles(_page.Player, 45);
        MadeUpPlayer.BeginLiveEvent(_page.Player, "duels", 1);
        Assert.True(menus.Player.SyncPvpProgression.TryGetVisibleLiveEvent(out _, out _, out var road));
        // A progress of 6 leaves something to claim, so rewards cover the way when the page opens.
        menus.Player.TieredProgressRewardsProgression.CheatSetProgress(road!.uuid, 6);
        menus.viewCommandExecutor.ToSyncPvpEvent(true);
        Answer();
        SkipRewards(menus);
        // The label must end with the progress that was set, 6, and with 15. Finding it shows that
        // the way was drawn behind the rewards.
        Assert.Contains(SceneObject.FindAll<TieredProgressRewardsWidget>().Single().GetInChildren<TextLabel>(), label => label.Text.EndsWith(" 6 15", StringComparison.Ordinal));
    }

    [Fact]
    public void OneTapBringsAllRewardsOfLiveMatches()
    {
        var menus = new PvpPage().Begin("Live matches");
        _world.Wait();
        Assert.True(menus.Player.SyncPvpProgression.TryGetVisibleLiveEvent(out _, out _, out var road));
        var tiers = menus.Player.TieredProgressRewardsProgression;
        tiers.CheatSetProgress(road!.uuid, 35);
        menus.Refresh();
        // Three rewards have to wait, since with a single one the tap could not show that it takes
        // them all.
        Assert.Equal(3, tiers.GetAmountOfClaimableRewards(road.uuid));
        _world.Tap("UI/QuestScreen_Claim");
        SkipRewards(menus);
        // Nothing is left to claim and no popup is open, so the one tap was enough.
        Assert.Equal((0, false), (tiers.GetAmountOfClaimableRewards(road.uuid), menus.IsPopupOpen));
    }

    private void SkipRewards(MenuSystems menus)
    {
        // Continue is tapped only when it is there, because between two rewards it can be missing
        // for a moment. After 20 rounds it stops, and the caller's checks then show what is still
        // open.
        for (var i = 0; i < 20 && menus.IsPopupOpen; i++)
        {
            if (Taps.Buttons("UI/RewardPopup_Continue").Any()) _world.Tap("UI/RewardPopup_Continue");
            _world.Wait();
        }
    }
}
