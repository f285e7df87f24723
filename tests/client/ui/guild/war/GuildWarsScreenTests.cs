/*
 * Walks through the guild war screens and checks what they show, ask for and change, from the
 * line-up and the preparation to attacks, rewards and the log. Begin opens a GuildWarsPage in a
 * named state, waits once and returns the page, its menus and the player. Tests then change the
 * progression or replace its answers, and call NotifyStateChange or Refresh so that the screens
 * learn of it. Services.Settle lets pending requests finish, and Wait lets the scene catch up, so
 * the order of the two matters. Some tests need no page and check totals, health or a single
 * widget directly.
 */
using Engine;
using KalnCore;
using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

public sealed class GuildWarsScreenTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test, so each has its own World. It exists before
    /// Begin opens a page in it, and Dispose ends it after the test.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The Player returned here is the progression that the menus read. The page has a Player of
    /// its own, through which tests reach the raw Data and the Services.
    /// </summary>
    private (GuildWarsPage Page, MenuSystems Menus, UserProgression Player) Begin(string state)
    {
        GuildWarsPage page = new();
        var menus = page.Begin(state);
        _world.Wait();
        return (page, menus, menus.Player);
    }

    [Fact]
    public void AWarThatIsWonPaysOnceThePlayerHasSeenIt()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Won);
        // The amount is read before the popup is confirmed, so the test depends on the 420 that
        // are added and not on what the player owned.
        var coins = player.resourceProgression.GetResourceAmount(ResourceType.guildWarCurrency);
        var popup = menus.guildWarsEndOfWarRewardPopup.Get()!;
        Assert.False(popup.IsHidden());
        // A stray tap beside it takes nothing away that the player has not read.
        _world.Wait(60);
        EventRouter.TapAt(new(6, 6));
        _world.Wait();
        Assert.False(popup.IsHidden());
        _world.Tap("UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        // The claim is settled here. Before that, neither the coins nor the next claimable reward
        // can be relied on.
        page.Player.Services.Settle();
        Assert.Equal(coins + 420, player.resourceProgression.GetResourceAmount(ResourceType.guildWarCurrency));
        Assert.Null(player.GuildWarProgression.GetNextClaimableEndOfWarReward());
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/GuildWars_LastWar_Won");
        // A second tap while the popup goes takes nothing more.
        popup.HandleOnContinueClicked();
        Assert.Equal(coins + 420, player.resourceProgression.GetResourceAmount(ResourceType.guildWarCurrency));
    }

    [Fact]
    public void AChestThatIsGoneKeepsNobodyFromTheNextReward()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Between);
        // Two rewards wait, and the first names a chest called "gone". If that chest stopped the
        // claim, phase 1 would remain the next one for good and phase 2 would stay out of reach.
        foreach (var (phase, chest) in ((int, string)[])[(1, "gone"), (2, "chestRankTop")])
            page.Player.Data.guildWar.AddEndOfWarReward(new() { season = 3, phase = phase, rewardId = chest, receivedOn = phase, guildWarCurrency = 10, participated = true, numWarsInSeason = 4 });
        menus.viewCommandExecutor.ShowGuildWarsEndOfWarRewardPopup(() => { });
        // Whoever goes back twice has not read it.
        menus.guildWarsEndOfWarRewardPopup.Get()!.HandleOnBackButtonPressed();
        Assert.Equal(1, player.GuildWarProgression.GetNextClaimableEndOfWarReward()!.phase);
        _world.Wait();
        _world.Tap("UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        page.Player.Services.Settle();
        // The next reward is that of phase 2, so phase 1 was claimed in spite of its chest.
        Assert.Equal(2, player.GuildWarProgression.GetNextClaimableEndOfWarReward()!.phase);
    }

    /// <summary>A server may ask for more by then.</summary>
    [Fact]
    public void WhoMayNotGoToWarAnyMoreStillGetsWhatItHasBrought()
    {
        var (page, menus, _) = Begin(GuildWarsPage.Between);
        // The player leaves first, so that ToGuildWars is a new visit and meets both the new
        // reward and the feature that is now locked.
        menus.viewCommandExecutor.ToHome(true);
        page.Player.Data.guildWar.AddEndOfWarReward(new() { season = 3, phase = 1, rewardId = "chestRankTop", receivedOn = 1, participated = true, numWarsInSeason = 4 });
        RefusalTests.Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedGuildWar), false);
        menus.viewCommandExecutor.ToGuildWars(true);
        _world.Wait();
        // The war screen stays shut for who has not unlocked it, but the reward popup opens all
        // the same.
        Assert.True(menus.guildWarsScreen.Get()!.IsHidden());
        Assert.False(menus.guildWarsEndOfWarRewardPopup.Get()!.IsHidden());
    }

    [Fact]
    public void AnAttackAfterTheWarLeadsBackToTheBattles()
    {
        var (page, menus, _) = Begin(GuildWarsPage.Preview);
        var popup = menus.guildWarsBattlePreviewPopup.Get()!;
        // The war has no id any more and the attack is refused as out of time, as if the war had
        // ended while the preview was open. Answers.None is an answer without a value; a plain
        // null leaves the question unanswered here.
        page.MadeUp.Answer<IGuildWarPhaseProgression>((asked, _) => asked switch
        {
            nameof(IGuildWarPhaseProgression.GetGuildWarId) => Answers.None, nameof(IGuildWarPhaseProgression.CanStartGuildWarsBattle) => new OutOfTimeCannotStartGuildWarsBattle(), _ => null,
        });
        _world.Wait(60);
        // The tap goes to the middle of the first CostButton, through the same event routing as a
        // player's finger. It must close the preview and open the game modes.
        EventRouter.TapAt(popup.GetInChildren<CostButton>()[0].RectTransform.OnScreen().Center);
        _world.Wait(60);
        Assert.True(popup.IsHidden());
        Assert.False(menus.gameModes.Get()!.IsHidden());
    }

    /// <summary>It would cost an attempt, and bring nothing.</summary>
    [Fact]
    public void NobodyAttacksALineUpThatOthersHaveBroken()
    {
        var (_, menus, player) = Begin(GuildWarsPage.Preview);
        var (war, popup) = (player.GuildWarPhaseProgression, menus.guildWarsBattlePreviewPopup.Get()!);
        // Both line-ups stand in part 0 of the same enemy zone. When 1 falls the preview stays
        // open, and when 2 falls it closes, so a change in the zone alone is no reason to close
        // it.
        foreach (var fallen in (int[])[1, 2])
        {
            war.Cheat_DefeatLineups(war.GetWarZone(FrontLineAffiliation.Enemy, 1)!.zoneId!, 0, [fallen]);
            _world.Wait(60);
            Assert.Equal(fallen == 2, popup.IsHidden());
        }
    }

    [Fact]
    public void NobodyChoosesABattlefieldOnceTheWarHasBegun()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Levels);
        var popup = menus.guildWarsBattlefieldSelectionPopup.Get()!;
        Assert.False(popup.IsHidden());
        // This turns the data from preparation to war. The popup hears of it by the notification
        // of the preparation phase that follows, and has to close itself.
        MadeUpWar.Begin(page.Player, MenuPage.Content);
        player.GuildWarPreparationPhaseProgression.NotifyStateChange();
        _world.Wait(60);
        Assert.True(popup.IsHidden());
    }

    /// <summary>It would wait in vain for the next one.</summary>
    [Fact]
    public void AGuildThatIsTooSmallForWarsReadsWhatItNeeds()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Between);
        // The changed config is also set as the fixed answer, so the level of 99 holds whenever
        // the screen asks again. Refresh then makes it ask.
        var needed = player.GuildWarProgression.GetGuildWarEligibilityConfig();
        needed.minGuildLevel = 99;
        RefusalTests.Change<IGuildWarProgression>(page, nameof(IGuildWarProgression.GetGuildWarEligibilityConfig), needed);
        menus.guildWarsScreen.Get()!.Refresh();
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.ActiveAndEnabled && it.Term == "UI/GuildWars_GameModeButton_Status_ReachGuildLevel");
    }

    /// <summary>Who belongs to the guild, and what happened in the last war.</summary>
    [Fact]
    public void TheStateOfTheWarCanBeReadBetweenWars()
    {
        var (page, menus, _) = Begin(GuildWarsPage.Between);
        _world.Tap("UI/GuildWars_WarStatus");
        // The members are requested when the popup opens, so the list is filled once the request
        // has settled and the scene has had time to build it.
        page.Player.Services.Settle();
        _world.Wait(2);
        Assert.NotEmpty(menus.guildWarsWarStatusPopup.Get()!.GetInChildren<GuildWarsWarStatusPopupMemberElement>());
        Assert.Empty(Taps.Buttons("Battlefield"));
    }

    /// <summary>When all have fallen, those behind the first row are hidden again.</summary>
    [Fact]
    public void NobodyStaysInAZoneThatIsHiddenAgain()
    {
        var (_, menus, player) = Begin(GuildWarsPage.Front);
        var (war, view) = (player.GuildWarPhaseProgression, menus.guildWarsWarZoneView.Get()!);
        var zones = war.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline!.GetAllWarZones().ToList();
        // The position in this flat list also serves as the zone number for view.Show. The made-up
        // war must have a zone that is not revealed, for -1 would fail as an index.
        var hidden = zones.FindIndex(it => !it.revealed);
        // First the zone is revealed and opened. Then it is hidden while the player looks at it,
        // and the notification must close the view but leave the war screen open.
        foreach (var isRevealed in (bool[])[true, false])
        {
            zones[hidden].revealed = isRevealed;
            if (isRevealed) view.Show(FrontLineAffiliation.Enemy, hidden);
            else war.NotifyStateChange();
            _world.Wait();
            Assert.Equal(isRevealed, !view.IsHidden());
        }
        Assert.False(menus.guildWarsScreen.Get()!.IsHidden());
    }

    /// <summary>Wherever the player looks at the war.</summary>
    [Theory, InlineData(GuildWarsPage.WipeOut), InlineData(GuildWarsPage.Front), InlineData(GuildWarsPage.Zone)]
    public void FallenZonesAreToldOnce(string state)
    {
        var (_, menus, player) = Begin(state);
        // The state WipeOut opens with the popup. In the other two the enemies are wiped out while
        // the player is already looking at the front or a zone, and the popup must come there too.
        if (state != GuildWarsPage.WipeOut)
        {
            player.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Enemy)!.timesWiped = 1;
            player.GuildWarPhaseProgression.NotifyStateChange();
            _world.Wait();
        }
        var popup = menus.guildWarsWipeOutPopup.Get()!;
        Assert.False(popup.IsHidden());
        _world.Tap("UI/GuildWars_WelcomePopup_ContinueButton_Ineligible");
        _world.Wait(60);
        Assert.True(popup.IsHidden());
        // A new visit with the same number of wipes must not bring the popup again, which is why
        // the wait after it is long enough for one to appear.
        menus.viewCommandExecutor.ToGuildWars(true);
        _world.Wait(10);
        Assert.True(popup.IsHidden());
    }

    /// <summary>At each visit, but not on the way back from the map.</summary>
    [Fact]
    public void WhoLacksSomethingForAWarIsToldAndReadsWhyNobodyCanBeAttacked()
    {
        var (_, menus, _) = Begin(GuildWarsPage.Missing);
        var popup = menus.guildWarsWelcomePopup.Get()!;
        // Two rounds show that the popup comes at each visit. Within a round the way to the front
        // and back must not open it, while the way home and back does so for the next round.
        for (var visit = 0; visit < 2; visit++)
        {
            Assert.False(popup.IsHidden());
            popup.AnimateHide();
            _world.Wait();
            menus.viewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Enemy);
            menus.guildWarsWarView.Get()!.HandleOnBackButtonPressed();
            _world.Wait();
            Assert.True(popup.IsHidden());
            menus.viewCommandExecutor.ToHome(true);
            menus.viewCommandExecutor.ToGuildWars(true);
            _world.Wait();
        }
        popup.AnimateHide();
        menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Enemy, 1);
        _world.Wait();
        // The tap on an enemy line-up must be answered with the reason, that the player is not
        // enlisted.
        _world.Tap(GuildWarsWarZoneSlotWidget.ButtonName);
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/GuildWars_Flyout_NotEnlisted");
    }

    /// <summary>Nobody has a place yet, and all see what the best will get.</summary>
    [Fact]
    public void TheFirstPlacesAreSeenBeforeAnybodyHasThem()
    {
        var (_, menus, _) = Begin(GuildWarsPage.Ranking);
        // A position of -1 and two empty lists are a ranking without any guild. The three entries
        // expected below are therefore places that no guild holds.
        menus.guildWarsScreen.Get()!.GetInChildren<GuildWarsLeaderboardView>()[0].Show(new() { guildPosition = -1, top = [], local = [] });
        _world.Wait();
        Assert.Equal(3, menus.guildWarsScreen.Get()!.GetInChildren<GuildWarsLeaderboardEntryWidget>().Length);
    }

    [Fact]
    public void ALineUpPulsesWhileItIsAttacked()
    {
        var lineUps = GuildWarsSlotStatusesWidget.Create(new SceneObject("Place").Add<RectTransform>());
        // Takes the lowest opacity of all marks in 30 samples, 0.07 apart. They span about 2.1, so
        // a slow pulse is met near its faintest point and not just at one chance moment.
        float Faintest() => Enumerable.Range(0, 30).Min(_ =>
        {
            _world.Wait(0.07f);
            return lineUps.GetInChildren<Image>().Min(mark => mark.Color.A);
        });
        lineUps.Show([GuildWarsSlotStatusesWidget.LineUpState.Standing, GuildWarsSlotStatusesWidget.LineUpState.Attacked], isEnemy: true);
        // A low point between 0.5 and 0.6 shows that the attacked mark fades but stays visible. A
        // standing one alone would give 1.
        Assert.InRange(Faintest(), 0.5f, 0.6f);
        lineUps.Show([GuildWarsSlotStatusesWidget.LineUpState.Standing, GuildWarsSlotStatusesWidget.LineUpState.Fallen], isEnemy: true);
        // Once nothing is attacked the pulse must have stopped at full opacity. Of the two
        // line-ups one mark is left, since the fallen one has none.
        Assert.Equal(1, Faintest());
        Assert.Single(lineUps.GetInChildren<Image>());
    }

    /// <summary>When memory is short, but not while a leader chooses a place for somebody on the map.</summary>
    [Fact]
    public void ThePageGoesAndComesAnew()
    {
        var (_, menus, _) = Begin(GuildWarsPage.Moving);
        menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
        // The choice of a member lives in the screen, so it would be lost if the screen were
        // unloaded now, even with forceUnload. Once the player has gone back and left for home,
        // the same call does remove the screen.
        Assert.NotNull(menus.guildWarsScreen.Get()!.GetSwitchPlayerData());
        menus.guildWarsWarView.Get()!.HandleOnBackButtonPressed();
        menus.viewCommandExecutor.ToHome(true);
        menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
        Assert.False(menus.guildWarsScreen.IsInstantiated());
        _world.Wait();
        menus.viewCommandExecutor.ToGuildWars(true);
        _world.Wait();
        Assert.False(menus.guildWarsScreen.Get()!.IsHidden());
    }

    /// <summary>His place is not the guards' for that.</summary>
    [Fact]
    public void WhoHasLeftAGuildStillHoldsHisPlaceInAWar()
    {
        var (_, menus, player) = Begin(GuildWarsPage.Zone);
        // The id "gone" belongs to nobody in the guild, yet the place counts as taken by a player.
        player.GuildWarPhaseProgression.GetWarZone(FrontLineAffiliation.Enemy, 1)!.GetWarZonePart(0)!.occupiedByUserId = "gone";
        menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Enemy, 1, 0);
        _world.Wait();
        var texts = menus.guildWarsWarZoneView.Get()!.GetInChildren<TextLabel>().Select(it => it.Text).ToList();
        // One label holds just the name for an unknown player, and another goes on after it, which
        // is why the second check looks for a trailing space.
        Assert.Contains("Guild Wars Team Unknown", texts);
        Assert.Contains(texts, it => it.StartsWith("Guild Wars Team Unknown ", StringComparison.Ordinal));
    }

    [Fact]
    public void AMemberWhoIsToMoveCanStayAfterAll()
    {
        var (_, menus, player) = Begin(GuildWarsPage.OwnZone);
        // The member has to be a leader before the refresh, for the button that moves players is
        // offered to leaders.
        player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;
        menus.Refresh();
        _world.Tap("UI/GuildWars_WarZone_SwitchPlayer_Button");
        Assert.NotNull(menus.guildWarsScreen.Get()!.GetSwitchPlayerData());
        var own = player.GuildWarPreparationPhaseProgression.GetMyWarZone()!.Value.FlatIndex;
        // Any other zone will do: 1 if the own one is 0, otherwise 0. The choice must outlast the
        // look at another zone.
        menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Friendly, own == 0 ? 1 : 0);
        _world.Wait(10);
        // Meanwhile line-ups stay as they are.
        menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Friendly, own);
        Assert.Empty(Taps.Buttons(GuildWarsWarZoneSlotWidget.ButtonName));
        // The same button that began the move ends it. Afterwards the line-ups can be tapped again
        // and the stored choice is gone.
        _world.Tap("UI/GuildWars_WarZone_SwitchPlayer_Button");
        Assert.NotEmpty(Taps.Buttons(GuildWarsWarZoneSlotWidget.ButtonName));
        Assert.Null(menus.guildWarsScreen.Get()!.GetSwitchPlayerData());
        // What the data holds does not matter here, just that it is not null. Leaving for home and
        // coming back must clear it.
        menus.guildWarsScreen.Get()!.SetSwitchPlayerData(new("", 0, new()));
        menus.viewCommandExecutor.ToHome(true);
        menus.viewCommandExecutor.ToGuildWars(true);
        Assert.Null(menus.guildWarsScreen.Get()!.GetSwitchPlayerData());
    }

    /// <summary>To that of the player's guild, of the enemies, or of the player alone.</summary>
    [Theory, InlineData(0, 5), InlineData(1, 4), InlineData(2, 1), InlineData(3, 0)]
    public void TheLogCanBeNarrowedToOneSide(int filter, int expected)
    {
        var (_, menus, _) = Begin(GuildWarsPage.Log);
        var popup = menus.guildWarsWarStatusPopup.Get()!;
        Assert.Equal(5, popup.GetInChildren<GuildWarsActivityEntryWidget>().Length);
        // The index of the dropdown picks the side. Choice 0 keeps all five entries, and the
        // others keep 4, 1 and 0 of them.
        popup.GetInChildren<Dropdown>()[0].Index = filter;
        _world.Wait(2);
        Assert.Equal(expected, popup.GetInChildren<GuildWarsActivityEntryWidget>().Length);
        // The words that there is nothing of this kind belong to an empty list, so they must be
        // missing as soon as one entry is shown.
        Assert.Equal(expected == 0, popup.GetInChildren<Localize>().Any(it => it.Term == "UI/GuildWars_WarStatus_NothingOfThese"));
    }

    /// <summary>What was won until then stays.</summary>
    [Fact]
    public void TheLogNamesTheAttackerAndTheScoreOfWhoGaveUp()
    {
        var (_, menus, _) = Begin(GuildWarsPage.Log);
        var popup = menus.guildWarsWarStatusPopup.Get()!;
        // The entry is filed under "b", while the attacker is "a". The line must name Ansgar,
        // taken from attacker, and the 120 points although the battle was abandoned.
        popup.ShowLog(new()
        {
            playerData = [new() { userId = "a", displayName = "Ansgar" }, new() { userId = "b", displayName = "Berit" }],
            activityLogs = [new BattleFinishedGuildWarActivityLogEntryDto { userId = "b", attacker = new() { userId = "a" }, abandoned = true, score = 120 }],
        });
        _world.Wait(2);
        var words = Assert.Single(popup.GetInChildren<GuildWarsActivityEntryWidget>()).GetInChildren<TextLabel>().Select(it => it.Text).ToList();
        Assert.Contains(words, it => it.Contains("Ansgar", StringComparison.Ordinal));
        Assert.Contains(words, it => it.Contains("120", StringComparison.Ordinal));
    }

    /// <summary>As long as enough could still do so.</summary>
    [Theory, InlineData(19, false), InlineData(20, true), InlineData(21, false)]
    public void LeadersAreWarnedWhenTooFewHaveEnlisted(int needed, bool isWarned)
    {
        var (_, menus, player) = Begin(GuildWarsPage.Levels);
        var war = player.GuildWarPreparationPhaseProgression;
        // 19 have enlisted and 20 could. That explains the cases: 19 needed are there already, 20
        // can still be reached and bring the warning, and 21 are out of reach, so a warning would
        // be of no use.
        Assert.Equal((19, 20), GuildWarsCommandHelper.GetEnlistedMemberCounts(war));
        var level = war.GetBattlefieldConfig().GetBattlefieldLevelConfig(war.GetBattlefieldLevel())!;
        // All players share the content.
        var eligibility = level.battlefieldEligibility!;
        var usual = eligibility.minOptedInPlayers;
        eligibility.minOptedInPlayers = needed;
        // The wait belongs inside the try, because the popup has to read the changed number before
        // it is put back. The finally restores it even when a check or the wait fails.
        try
        {
            war.NotifyStateChange();
            _world.Wait();
        }
        finally { eligibility.minOptedInPlayers = usual; }
        var popup = menus.guildWarsBattlefieldSelectionPopup.Get()!;
        Assert.Equal(isWarned, popup.GetInChildren<Localize>().Any(it => it.Term == "UI/GuildWars_BattlefieldSelection_TooFewEnlisted"));
        // The own one is never closed.
        Assert.NotEqual("", popup.GetInChildren<GuildWarsBattlefieldLevelWidget>().First(it => it.SceneObject.Name == $"Battlefield{level.battlefieldLevel}").GetInChildren<TextLabel>()[0].Text);
    }

    /// <summary>After the last war of a season there is no next one to count down to.</summary>
    [Theory, InlineData(84, "UI/GuildWars_BattlefieldSelection_NoWar_Description_WarPhase"), InlineData(0, "UI/GuildWars_BattlefieldSelection_NoWar_StartOfWarLabel_WarPhase")]
    public void WhoeverThinksOfRestingReadsWhenTheNextWarBegins(int hoursToNext, string told)
    {
        var (page, menus, _) = Begin(GuildWarsPage.War);
        // 84 hours lead to the text with a time to count down, and zero to the one that names no
        // next war.
        RefusalTests.Change<IGuildWarProgression>(page, nameof(IGuildWarProgression.GetTimeTilNextWarStart), TimeSpan.FromHours(hoursToNext));
        menus.viewCommandExecutor.ShowGuildWarsBattlefieldSelectionPopup(() => { });
        _world.Wait(60);
        // Battlefield0 stands for resting, and a tap on it opens the explanation that is checked
        // below.
        _world.Tap("Battlefield0");
        _world.Wait();
        Assert.Contains(menus.guildWarsBattlefieldSelectionPopup.Get()!.GetInChildren<Localize>(), it => it.Term == told);
    }

    [Fact]
    public void AnAnswerForAnotherTabIsDropped()
    {
        var (page, menus, _) = Begin(GuildWarsPage.War);
        menus.viewCommandExecutor.ShowGuildWarsWarStatusPopup();
        _world.Wait();
        // The tab is changed before the request for the members has settled. Their answer then
        // arrives while another tab is open and must not fill it.
        _world.Tap("UI/GuildWars_WarStatus_ThisWar");
        var popup = menus.guildWarsWarStatusPopup.Get()!;
        page.Player.Services.Settle();
        _world.Wait(2);
        Assert.Empty(popup.GetInChildren<GuildWarsWarStatusPopupMemberElement>());
        // Back on the first tab the members must appear, so the dropped answer has not kept the
        // list from being filled later.
        _world.Tap("UI/GuildWars_WarStatus_Members");
        page.Player.Services.Settle();
        _world.Wait(2);
        Assert.NotEmpty(popup.GetInChildren<GuildWarsWarStatusPopupMemberElement>());
    }

    [Fact]
    public void OnlyWhoIsInTheWarAndHasHeroesLeftCounts()
    {
        GuildWarStatus guild = new()
        {
            MaxAttemptsPerPlayer = 3,
            Members =
            [
                new() { HasOptedIn = true, TotalAttemptsLeft = 2, TotalUnits = 10, NonExhaustedUnits = 4 }, new() { HasOptedIn = true, TotalAttemptsLeft = 3, TotalUnits = 8, NonExhaustedUnits = 0 },
                new() { HasOptedIn = true, HasLeftWar = true, TotalAttemptsLeft = 3, TotalUnits = 9, NonExhaustedUnits = 9 }, new(),
            ],
        };
        // The third member has left the war and the fourth never enlisted, so two count: 2 times 3
        // attempts make 6. Of their 10 + 8 heroes 4 + 0 can still fight, and the second member's 3
        // attempts are worth nothing without heroes.
        Assert.Equal(new GuildWarsTotals(2, 6, (4, 18)), GuildWarsTotals.Of(guild, GuildWarsStatus.War));
        // During the preparation no heroes are counted as exhausted, so the last value is null.
        Assert.Equal(new GuildWarsTotals(2, 12, null), GuildWarsTotals.Of(guild, GuildWarsStatus.Preparation));
    }

    [Fact]
    public void ALineUpOfOnesOwnKeepsWhoWasSaved()
    {
        var (page, menus, player) = Begin(GuildWarsPage.LineUp);
        var preparation = player.GuildWarPreparationPhaseProgression;
        // Counts the player's own heroes in the first saved line-up and leaves out guards, which
        // are marked isNpc. It looks the place up anew at each call, so it sees what has been
        // saved since.
        int Heroes() => preparation.FindMyZonePart()!.warZoneSlots![0].defendingUnits!.Count(unit => !unit.isNpc);
        var before = Heroes();
        _world.Tap("UI/GuildWars_LineUp_Clear");
        // Clearing changes the screen and not yet what is saved. The number drops to 0 after the
        // change has been confirmed and the request has settled.
        Assert.Equal(before, Heroes());
        _world.Tap("UI/GuildWars_GenericMessagePopup_Confirm");
        page.Player.Services.Settle();
        Assert.Equal(0, Heroes());
        // Guards hold the places, and who is free can have them.
        Assert.Equal(GuildWarsDefence.Places, preparation.FindMyZonePart()!.warZoneSlots![0].defendingUnits!.Count);
        // From here on the test works on GuildWarsDefence itself, without the screen. Its changes
        // are read back through the same object.
        var defence = GuildWarsDefence.Of(player)!;
        var first = defence.GetAllUnitsForSelection(0, machines: false)[0];
        Assert.True(defence.Toggle(0, first));
        Assert.Equal([first.Unit.UnitModel.Id], defence.GetHeroes(0).Select(hero => hero.UnitModel.Id));
        // A hero stands in one line-up at a time: chosen for line-up 0, he is still listed for
        // line-up 1 but not available.
        Assert.False(defence.GetAllUnitsForSelection(1, machines: false).Find(it => it.Unit.UnitModel.Id == first.Unit.UnitModel.Id)!.IsAvailable);
        // FillUp reports whether it has changed anything, so the second call on a full line-up
        // returns false.
        Assert.True(defence.FillUp(0));
        Assert.False(defence.FillUp(0));
        // Nobody weaker stands there than those who stay free, whatever other line-ups allow.
        Enumerable.Range(0, preparation.FindMyZonePart()!.warZoneSlots!.Count).ToList().ForEach(defence.Clear);
        // All line-ups were cleared before, so every hero is free and the choice depends on
        // strength alone. Otherwise a strong one bound elsewhere could distort the comparison.
        Assert.True(defence.FillUp(0));
        var chosen = defence.GetHeroes(0).Select(hero => hero.UnitModel.Id).ToList();
        var left = defence.GetAllUnitsForSelection(0, machines: false).FindAll(it => !chosen.Contains(it.Unit.UnitModel.Id));
        Assert.NotEmpty(left);
        // The weakest of the chosen must be at least as strong as the strongest who is left. Equal
        // power is allowed, since either of the two could then be taken.
        Assert.True(defence.GetHeroes(0).Min(hero => hero.Power) >= left.Max(it => it.Unit.Power));
    }

    [Fact]
    public void WhoLeavesAChangedLineUpIsAsked()
    {
        var (page, menus, player) = Begin(GuildWarsPage.LineUp);
        var preparation = player.GuildWarPreparationPhaseProgression;
        int Heroes() => preparation.FindMyZonePart()!.warZoneSlots![0].defendingUnits!.Count(unit => !unit.isNpc);
        var question = menus.genericMessagePopup.Get()!;
        // The refusal comes first, because the saved line-up has to be still there for it. After
        // the second round it is empty, and the check would no longer tell the two answers apart.
        foreach (var isSaved in (bool[])[false, true])
        {
            menus.guildWarsLineUpSelector.Get()!.Show(0);
            _world.Wait();
            _world.Tap("UI/GuildWars_LineUp_Clear");
            menus.guildWarsLineUpSelector.Get()!.HandleOnBackButtonPressed();
            _world.Wait();
            Assert.False(question.IsHidden());
            // Okay saves the cleared line-up, and the last answer throws the change away. After
            // the wait the number of heroes tells which of them happened.
            if (isSaved) _world.Tap("UI/UI_Message_Popup_Button_Okay");
            else _world.TapLastAnswer();
            page.Player.Services.Settle();
            _world.Wait(60);
            Assert.Equal(isSaved, Heroes() == 0);
        }
        // Whoever has only looked is not.
        menus.guildWarsLineUpSelector.Get()!.Show(0);
        _world.Wait();
        menus.guildWarsLineUpSelector.Get()!.HandleOnBackButtonPressed();
        _world.Wait();
        // The last visit changed nothing, so going back must not ask, although the line-up was
        // cleared and saved a moment ago.
        Assert.True(question.IsHidden());
    }

    /// <summary>Also where the place has the same number there.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoIsSentElsewhereChoosesALineUpThere(bool isSameNumber)
    {
        var (_, menus, player) = Begin(GuildWarsPage.LineUp);
        var (preparation, screen) = (player.GuildWarPreparationPhaseProgression, menus.guildWarsLineUpSelector.Get()!);
        // This leaves a change that is not saved, so that there is something to lose when the
        // player is moved.
        _world.Tap("UI/GuildWars_LineUp_Clear");
        var (own, part, _) = preparation.GetMyWarZone()!.Value;
        var other = preparation.GetTeamData(FrontLineAffiliation.Friendly)!.defendingFrontline.GetAllWarZones().First(zone => zone != own);
        // Makes a new part with the same user and the same list of slots. The swap thus gets
        // objects of its own and not the two parts that it is about to replace.
        ZonePartDto Copy(ZonePartDto of) => new() { occupiedByUserId = of.occupiedByUserId, warZoneSlots = of.warZoneSlots };
        // A zone has the places 0 and 1 here, so 1 - part is the other one. With the same number a
        // comparison of the place alone would miss the move, and the zone has to be compared too.
        var place = isSameNumber ? part : 1 - part;
        preparation.SwapPlayersLocally(own.zoneId, part, Copy(other.GetWarZonePart(place)!), other.zoneId, place, Copy(own.GetWarZonePart(part)!));
        preparation.NotifyStateChange();
        _world.Wait();
        // The player is told of the move and has to answer before the screen closes and the zone
        // is shown.
        _world.TapLastAnswer();
        _world.Wait(60);
        Assert.True(screen.IsHidden());
        Assert.False(menus.guildWarsWarZoneView.Get()!.IsHidden());
        // What was chosen for the old place is not saved in the new one.
        Assert.True(menus.genericMessagePopup.Get()!.IsHidden());
    }

    [Fact]
    public void WhoMovesMembersIsLedBackWhenTheWarBegins()
    {
        var (page, menus, player) = Begin(GuildWarsPage.OwnFront);
        var front = menus.guildWarsWarView.Get()!;
        // A leader is in the middle of moving somebody. The notification during the preparation
        // must not close the front, which shows that the start of the war closes it further down.
        menus.guildWarsScreen.Get()!.SetSwitchPlayerData(new("", 0, new()));
        player.GuildWarPreparationPhaseProgression.NotifyStateChange();
        _world.Wait();
        Assert.False(front.IsHidden());
        MadeUpWar.Begin(page.Player, MenuPage.Content);
        player.GuildWarPhaseProgression.NotifyStateChange();
        _world.Wait();
        Assert.True(front.IsHidden());
        var war = menus.guildWarsScreen.Get()!;
        Assert.False(war.IsHidden());
        // The way back leads past what has ended.
        war.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.True(war.IsHidden());
        // Opened again after the war has begun, the front must not take up the old move.
        front.Show(FrontLineAffiliation.Friendly);
        Assert.Null(war.GetSwitchPlayerData());
    }

    [Fact]
    public void TheGuildHasOneTarget()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Front);
        player.guildProgression.GetMyGuildMember()!.role = GuildMemberRole.Leader;
        menus.Refresh();
        var war = player.GuildWarPhaseProgression;
        var other = war.GetWarZone(FrontLineAffiliation.Enemy, 2)!.zoneId!;
        // The zone to be chosen must not be the target already, or the end of the test would prove
        // nothing.
        Assert.NotEqual(other, Assert.Single(war.GetTargets()).zoneId);
        _world.Wait(2);
        _world.Tap("UI/GuildWars_Target_Edit");
        _world.Tap($"Zone_{other}");
        page.Player.Services.Settle();
        // Assert.Single also shows that the new target has replaced the old one and was not added
        // to it.
        Assert.Equal(other, Assert.Single(war.GetTargets()).zoneId);
    }

    /// <summary>The button that would end it is gone.</summary>
    [Theory, InlineData(GuildWarsPage.Front, "UI/GuildWars_Target_Edit"), InlineData(GuildWarsPage.OwnFront, "UI/GuildWars_Defense_EnableEdit_Button")]
    public void WhoIsNoLeaderAnyMoreOpensZonesAgain(string front, string mode)
    {
        var (_, menus, player) = Begin(front);
        var me = player.guildProgression.GetMyGuildMember()!;
        me.role = GuildMemberRole.Leader;
        menus.Refresh();
        _world.Wait(2);
        _world.Tap(mode);
        // While the leader edits, the button that opens a zone is hidden. The loss of the role has
        // to end the editing, for the player could not do it any more.
        Assert.False(CanOpen());
        me.role = GuildMemberRole.Member;
        menus.Refresh();
        Assert.True(CanOpen());

        // The button is inactive while the mode is on, so the search must include inactive ones,
        // or Single would fail instead of returning false.
        bool CanOpen() => menus.guildWarsWarView.Get()!.GetInChildren<Button>(inactive: true).Single(it => it.SceneObject.Name == GuildWarsWarView.ZoneButtonName).SceneObject.ActiveSelf;
    }

    /// <summary>Upright the farthest zones would be too small.</summary>
    [Fact]
    public void TheFrontIsPulledNearer()
    {
        var (_, menus, _) = Begin(GuildWarsPage.Front);
        _world.Wait(2);
        // The farthest zone is the one with the highest Y on the screen.
        var farthest = menus.guildWarsWarView.Get()!.GetInChildren<GuildWarsWarZoneWidget>().MaxBy(zone => zone.RectTransform.OnScreen().Y)!;
        // A pull may also begin on a zone.
        var map = farthest.GetInParents<ScrollRect>()!;
        var before = farthest.RectTransform.OnScreen();
        // The drag is sent to the ScrollRect by hand and goes down by 400, from 700 to 300. The
        // empty end event releases it, and after the wait the zone must have grown by more than a
        // tenth.
        map.OnBeginDrag(new() { PressPosition = new(270, 700), Position = new(270, 700) });
        map.OnDrag(new() { Position = new(270, 300) });
        map.OnEndDrag(new());
        _world.Wait(2);
        Assert.True(farthest.RectTransform.OnScreen().Width > before.Width * 1.1f);
    }

    [Fact]
    public void DefendersAreToldApartByTheirPlace()
    {
        var (_, _, player) = Begin(GuildWarsPage.War);
        var hero = player.UnitProgression.GetUnlockedUnits()[0];
        // The same hero stands there three times with 0, 60 and 100 health, so his id cannot tell
        // which result belongs to whom.
        List<UnitModelWithHealth> lineup = [new(hero, 100, 0, false), new(hero, 100, 60, false), new(hero, 100, 100, false)];
        var id = $"{hero.Id}:pvp";
        // The first has no health, took no part and stays at 0, so the results for this id go to
        // the second and the third. The summon is in nobody's place and is passed over.
        var health = GuildWarsGameModeSource.GetHealthOfLineup(lineup,
            [new() { unitId = id, startHP = 60, remainingHP = 10 }, new() { unitId = "summon", remainingHP = 5 }, new() { unitId = id, startHP = 100, remainingHP = 70 }]);
        Assert.Equal([(0, 0), (60, 10), (100, 70)], health.Select(it => (it.startHP, it.remainingHP)));
        // In the run of a machine nobody comes back who has left.
        BattleEndHealthDto fled = new() { unitId = id, startHP = 60, remainingHP = 10, hasFled = true };
        // Index 1 is the hero who began with 60. He keeps his 10 after fleeing, unless areFledGone
        // is set, which makes it 0.
        Assert.Equal([10, 0], new[] { false, true }.Select(areFledGone => GuildWarsGameModeSource.GetHealthOfLineup(lineup, [fled], areFledGone)[1].remainingHP));
    }

    /// <summary>Neither an old reward nor what is left to do hides how the war stands, also for members who cannot take part yet.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void TheBattleTabTellsTheScoreToThoseWhoOnlyWatch(bool isStrongEnough)
    {
        var (page, menus, player) = Begin(GuildWarsPage.Missing);
        RefusalTests.Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.HasUnlockedGuildWar), isStrongEnough);
        // A reward from an earlier war is claimable in both cases, and it must not take the place
        // of the score.
        page.MadeUp.Answer<IGuildWarProgression>((asked, _) => asked == nameof(IGuildWarProgression.GetNextClaimableEndOfWarReward) ? new GuildWarEndOfWarRewardDto { participated = true, rewardId = "chestRankTop" } : null);
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait();
        var scores = new[] { FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy }.Select(side => player.GuildWarPhaseProgression.GetTeamData(side)!.currentScore);
        // The text begins with both scores and a full stop, the own guild's first, such as "12 :
        // 7. ". What follows may differ and is not checked.
        Assert.Contains(SceneObject.FindAll<GameModeGuildWarsSection>()[0].GetInChildren<TextLabel>(), it => it.Text.StartsWith(string.Join(" : ", scores.Select(score => Numbers.Write(score))) + ". ", StringComparison.Ordinal));
    }

    /// <summary>Unless a chest waits there.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheBattleTabNamesTheOwnGuildBeforeAWar(bool hasReward)
    {
        var (page, menus, player) = Begin(GuildWarsPage.Preparation);
        page.MadeUp.Answer<IGuildWarProgression>((asked, _) => hasReward && asked == nameof(IGuildWarProgression.GetNextClaimableEndOfWarReward) ? new GuildWarEndOfWarRewardDto { participated = true, rewardId = "chestRankTop" } : null);
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait();
        var name = player.GuildWarPreparationPhaseProgression.GetTeamData(FrontLineAffiliation.Friendly)!.guildWarGuildData!.guildName!;
        // The name of the guild ends a label if no reward waits. With a reward the section has
        // something else to tell and the name must be missing.
        Assert.Equal(!hasReward, SceneObject.FindAll<GameModeGuildWarsSection>()[0].GetInChildren<TextLabel>().Any(it => it.Text.EndsWith(name, StringComparison.Ordinal)));
    }

    /// <summary>In a few words, on the button that leads to it.</summary>
    /// <param name="what">What else holds there: which phase has begun without the player or is about to begin, or that the guild is too small.</param>
    [Theory]
    [InlineData(GuildWarsPage.War, "", "Score")]
    [InlineData(GuildWarsPage.Preparation, "", "EnlistNow")]
    [InlineData(GuildWarsPage.Alone, "", "NotInGuild_Header")]
    [InlineData(GuildWarsPage.Won, "", "Reward")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForPreparationPhase", "Waiting For Preparation Time Hours")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForWarPhase", "Waiting For War Time Hours")]
    [InlineData(GuildWarsPage.Between, "IsWaitingForEndOfSeason", "Waiting For Season End Time Hours")]
    [InlineData(GuildWarsPage.Between, "War", "NotPartOfRunningWarPhase_Header")]
    [InlineData(GuildWarsPage.Between, "Preparation", "Timer_Phase_Preparation")]
    [InlineData(GuildWarsPage.Between, "", "InbetweenSeasons_Header")]
    [InlineData(GuildWarsPage.Between, "small", "Reach Guild Level 1")]
    public void TheWarTellsWhatItWaitsFor(string state, string what, string expected)
    {
        GuildWarsPage page = new();
        var player = page.Begin(state).Player;
        // The guild is made too small by the answer of the unlocker, not by its level.
        if (what == "small") RefusalTests.Change<IFeatureUnlocker>(page, nameof(IFeatureUnlocker.CanAccessGuildWar), false);
        // In the state Between the case alone decides what the schedule says. The phase is
        // compared by its name, so "War" makes that phase run, and an empty text makes nothing run
        // or wait.
        if (state == GuildWarsPage.Between) page.MadeUp.Answer<IGuildWarProgression>((asked, arguments) =>
        {
            if (asked == nameof(IGuildWarProgression.HasStatusAccordingToSchedule)) return $"{arguments[0]}" == what;
            if (!asked.StartsWith("IsWaitingFor", StringComparison.Ordinal)) return null;
            // The first argument is where the caller expects the remaining time. It is written for
            // each waiting question, while the returned value says which of them holds.
            arguments[0] = TimeSpan.FromHours(3);
            return asked == what;
        });
        // The end is compared, so a text may begin with whatever prefix it has.
        Assert.EndsWith(expected, GuildWarsCommandHelper.GetStatus(player));
    }

    /// <summary>The battle tab tells it beside the emblems.</summary>
    [Fact]
    public void TheGuildsPlaceIsAskedForOnceWhenAWarBeginsBeforeThePlayersEyes()
    {
        var (page, menus, player) = Begin(GuildWarsPage.Preparation);
        menus.viewCommandExecutor.ToBattleTab(true);
        _world.Wait();
        var asked = 0;
        page.MadeUp.Answer<IGuildWarProgression>((question, _) =>
        {
            if (question == nameof(IGuildWarProgression.FetchSeasonLeaderboard)) asked++;
            return null;
        });
        MadeUpWar.Begin(page.Player, MenuPage.Content);
        // The notification comes twice, as it may during a war, but the place may be asked for
        // just once.
        for (var i = 0; i < 2; i++) player.GuildWarPhaseProgression.NotifyStateChange();
        Assert.Equal(1, asked);
    }

    /// <summary>By then nobody knows the place any more.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheChestOfASeasonThatEndsMeanwhileIsNotPromised(bool ends)
    {
        var (page, menus, player) = Begin(GuildWarsPage.War);
        menus.viewCommandExecutor.ToHome(true);
        // Leaving and coming back makes the screen ask for the place again. The answer is held
        // until Settle, which leaves time for the season to end in between.
        menus.viewCommandExecutor.ToGuildWars(true);
        // The result is now due at the present server time, so the season counts as over when the
        // answer arrives, and no chest may be shown.
        if (ends) player.GuildWarProgression.GetCurrentSeasonConfig()!.seasonResultExpectedOn = player.TimeSource.GetServerTimeUtcAsDateTime().ToMillisSince1970Long();
        page.Player.Services.Settle();
        Assert.Equal(!ends, SceneObject.Find("SeasonChest") != null);
    }

    [Theory]
    [InlineData(0, 2, "01, 11")]
    [InlineData(2, 2, "11")]
    [InlineData(2, 0, "10, 11, 12, 13, 14")]
    public void DevelopersChooseWhoFalls(int half, int lineUp, string expected)
    {
        var (_, menus, player) = Begin(GuildWarsPage.War);
        var dials = DebugPanel.CreateAll(menus).Find(it => it is DebugGuildPanel)!;
        var zone = player.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Friendly)!.defendingFrontline!.warZones![0][0];
        // All parts get full health first, so that those found defeated at the end fell by the
        // button alone.
        foreach (var part in zone.GetParts()) part.SetFullHp();
        dials.Elements.OfType<DebugChoice>().Single(it => it.Text == "Half").Set(half);
        dials.Elements.OfType<DebugNumber>().Single(it => it.Text == "Line-up").Set(lineUp);
        dials.Elements.OfType<DebugButton>().Single(it => it.Text == "Let it fall").OnTap();
        // Each fallen line-up is written as part and slot, both from 0. The dials count from 1
        // with 0 for all, so half 0 and line-up 2 give "01, 11", and half 2 with line-up 0 gives
        // 10 to 14.
        Assert.Equal(expected, string.Join(", ", zone.GetParts().SelectMany((part, i) => part.warZoneSlots!.Index().Where(it => it.Item.IsDefeated()).Select(it => $"{i}{it.Index}"))));
    }
}
