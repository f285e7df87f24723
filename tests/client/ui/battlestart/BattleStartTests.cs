/*
 * Follows the player into a battle and out again: raids, energy, the preview popup, advice on
 * heroes and the result screen. Most tests open a BattleStartPage state, change the player's
 * resources or upgrades locally to reach an exact case, and then act by taps or through
 * viewCommandExecutor. They read the outcome from the progressions, from labels and colours, and
 * from which popup or screen is open. Result screens receive callbacks for leaving and for playing
 * again, and menus.AfterVictory holds the step that follows a victory. Waits are part of what is
 * tested, since several buttons ignore taps that come too early.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class BattleStartTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ARaidCostsEnergyAndATicketAndCanBeRepeated()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        _world.Wait();
        var (energy, tickets) = (menus.Player.staminaProgression, menus.Player.resourceProgression);
        // Energy and tickets are read before the first raid, as all later amounts are reckoned
        // from them. The cost is that of battle 9, the one this state opens.
        var (had, cost) = ((energy.GetCurrentAmount(), tickets.GetResourceAmount(ResourceType.raidTicket)), menus.Player.campaignProgressions.GetFunnelCampaign().GetCampaignBattle(9)!.staminaCost);
        EventRouter.TapAt(Taps.Buttons("UI/BattlePreviewPopup_Raid").First().RectTransform.OnScreen().Center);
        _world.Wait(0.2f);
        // The second of two quick taps buys nothing.
        EventRouter.TapAt(Taps.Buttons("UI/RaidRewardsScreen_Again").First().RectTransform.OnScreen().Center);
        _world.Wait();
        _world.Tap("UI/RaidRewardsScreen_Again");
        // Three taps were made but only two raids are paid for, as the one 0.2 seconds after the
        // first did not count. With 30 energy, 10 tickets and a cost of 6, that leaves 18 and 8.
        Assert.Equal((had.Item1 - 2 * cost, had.Item2 - 2), (energy.GetCurrentAmount(), tickets.GetResourceAmount(ResourceType.raidTicket)));
        Assert.Equal(2, SceneObject.FindAll<RaidRewardsWidget>().Length);
        // What the next one takes is counted above it.
        Assert.True(menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.Stamina) && menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.RaidTicket));

        // Another raid shows at once what is still coming, and only "Done" does not wait for the rest.
        var screen = menus.raidRewardsScreen.Get()!;
        // Two rewards are the fewest with which one can be seen while another is still to come.
        LootResult loot = new() { Rewards = [.. new[] { ResourceType.gold, ResourceType.gems }.Select(type => new LootReward { Reward = Reward.ForResource(type, 3) })] };
        screen.AppendRewards(loot);
        var first = SceneObject.FindAll<RaidRewardsWidget>().Last().GetInChildren<PowerLevelUpSequenceRewardWidget>();
        // Both widgets exist as soon as the loot is appended; the second is merely transparent
        // until its turn.
        Assert.Equal((2, 0), (first.Length, first[1].Get<CanvasGroup>()!.Alpha));
        screen.AppendRewards(loot);
        // The second loot hurries the first along, and the tap on close comes while the second is
        // still being shown. It must not hide the screen yet.
        screen.HandleOnCloseTapped();
        _world.Wait(0.15f);
        Assert.All(first, reward => Assert.True(reward.Get<CanvasGroup>()!.Alpha > 0));
        Assert.False(screen.IsHidden());

        // A window that turns wide has no room for the bar above the popup.
        var (bar, over) = (menus.resourcesBar.Get()!.Get<Canvas>()!, screen.Get<Canvas>()!.SortingOrder);
        Assert.True(bar.SortingOrder > over);
        // Swapping width and height turns the portrait window into a landscape one. The old size
        // is kept so that the way back can be tested too.
        var size = Display.Size;
        Display.Size = new(size.Y, size.X);
        _world.Wait();
        Assert.True(bar.SortingOrder < over);
        // There the popup counts on by itself.
        energy.Add(7);
        // The number needs a moment to reach the new amount, so the label is read only after 1.2
        // seconds.
        _world.Wait(1.2f);
        Assert.Contains(screen.GetInChildren<TextLabel>(), label => label.Text == $"{energy.GetCurrentAmount()}");
        // The 7 are taken away again, because the last energy check still reckons with the cost of
        // two raids alone.
        energy.Spend(7);
        Display.Size = size;
        _world.Wait();
        Assert.True(bar.SortingOrder > over);

        // Without tickets nothing is taken.
        tickets.ReduceResourceLocally(ResourceType.raidTicket, had.Item2 - 2);
        // The two raids left had.Item2 - 2 tickets, and exactly those were just removed. The tap
        // must therefore open a message and leave the energy as it was.
        _world.Tap("UI/RaidRewardsScreen_Again");
        Assert.Equal(had.Item1 - 2 * cost, energy.GetCurrentAmount());
        Assert.False(menus.genericMessagePopup.Get()!.IsHidden());
    }

    [Fact]
    public void AfterEachRaidItIsSeenWhetherAnotherIsPossibleAndNeeded()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        var (tickets, upgrades) = (menus.Player.resourceProgression, menus.Player.UpgradeProgression);
        // Two tickets remain: one for the raid started by the command below, one for the
        // repetition.
        tickets.ReduceResourceLocally(ResourceType.raidTicket, tickets.GetResourceAmount(ResourceType.raidTicket) - 2);
        const string wanted = "upgHpL015";
        // The upgrade passed last is what the player is raiding for. Whether it has been obtained
        // decides which button is stressed afterwards.
        menus.viewCommandExecutor.RaidLocation(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, 9, KalnBattle.CampaignType.Standard, null, upgrades.GetUpgrade(wanted));
        _world.Wait();
        // One ticket is left and the upgrade is still wanted, so nothing is marked as missing and
        // "Again" is the primary button.
        Assert.Equal((false, true, false), Look());
        // The upgrade is granted before the second raid, which also uses the last ticket. Both
        // answers turn round: the price is marked as missing, and "Done" becomes the primary
        // button.
        upgrades.AddUpgradeLocally(wanted, 1);
        _world.Tap("UI/RaidRewardsScreen_Again");
        Assert.Equal((true, false, true), Look());

        static (bool IsMissing, bool LeadsToAnother, bool LeadsOn) Look()
        {
            // The state is read from what the player sees: a visible label in the warning colour
            // means something is lacking, and the primary style shows which button is recommended.
            var again = Taps.Buttons("UI/RaidRewardsScreen_Again").Single();
            return (again.GetInChildren<TextLabel>().Any(label => label.ActiveAndEnabled && label.Color == Theme.Color("enemy+35")),
                again.HasStyle("button.primary"), Taps.Buttons("UI/RaidRewardsScreen_Done").Single().HasStyle("button.primary"));
        }
    }

    [Fact]
    public void NobodyIsStuckWithoutEnergy()
    {
        BattleStartPage page = new();
        var menus = page.Begin(BattleStartPage.First);
        _world.Wait();
        var energy = menus.Player.staminaProgression;
        // All but 3 energy is spent, too little for the battle, and a known remainder for the sums
        // below.
        energy.Spend(energy.GetCurrentAmount() - 3);
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.False(menus.outOfStaminaPopup.Get()!.IsHidden());
        // Whoever taps twice has not read yet what it costs.
        menus.outOfStaminaPopup.Get()!.ImmediatelyHide();
        menus.viewCommandExecutor.ShowStaminaProductPopup();
        // The popup was hidden and opened afresh, so it is only 0.3 seconds old at the first tap.
        // That tap is ignored and the energy stays at 3; the next one counts and brings it to 63.
        _world.Wait(0.3f);
        _world.Tap("UI/OutOfStaminaPopup_Refill");
        Assert.Equal(3, energy.GetCurrentAmount());
        _world.Tap("UI/OutOfStaminaPopup_Refill");
        Assert.Equal((63, 50), (energy.GetCurrentAmount(), menus.Player.resourceProgression.GetResourceAmount(ResourceType.gems)));

        // Whoever looks at it over midnight sees the first price again.
        menus.viewCommandExecutor.ShowStaminaProductPopup();
        // One refill has been bought today, so this is the price of a further one. The popup stays
        // open while a day passes and has to change the price by itself.
        var later = Price();
        page.Player.Travel(TimeSpan.FromDays(1));
        _world.Wait(1);
        Assert.NotEqual(later, Price());

        // All labels of the button are joined, so the comparison does not depend on which of them
        // holds the price.
        string Price() => string.Join(' ', Taps.Buttons("UI/OutOfStaminaPopup_Refill").Last().GetInChildren<TextLabel>().Select(it => it.Text));
    }

    [Fact]
    public void OnlyWhoCanPayTriesABattleAgain()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        var (energy, campaign, tries) = (menus.Player.staminaProgression, menus.Player.campaignProgressions.GetFunnelCampaign(), 0);
        // The array is built before the loop runs, so its second entry is the full energy from the
        // start. The first round spends nothing and the retry runs; the second spends everything
        // and the retry must not run.
        foreach (var amount in (int[])[0, energy.GetCurrentAmount()])
        {
            energy.Spend(amount);
            menus.BattleMenus.BattleEndScreenAndRetry(null, wasBattleWon: true, [], campaign.CampaignId, 0, new(() => tries++), campaign.CampaignType);
            // The count is 1 in both rounds: the first raises it from 0, the second may not raise
            // it further.
            Assert.Equal(1, tries);
        }
    }

    /// <summary>Whoever has won a hero here may be told of another campaign before the battle begins anew.</summary>
    [Theory, InlineData(false, "again"), InlineData(true, "left")]
    public void WhoWantsToGoElsewhereDoesNotFightAgain(bool isElsewhereChosen, string expected)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        var (campaign, told) = (menus.Player.campaignProgressions.GetFunnelCampaign(), "");
        menus.battlePreviewPopup.Get()!.AnimateHide();
        menus.BattleMenus.ShowBattleEndOrTutorialAfterVictory(
            null, ([], null), LootResult.Empty(), 3, false, null, false, campaign.CampaignId, 0, () => told += "left", () => told += "again", campaign.CampaignType, []);
        // The other destination is set after the result has been requested, so the button has to
        // heed a choice made in the meantime.
        if (isElsewhereChosen) menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.DeepLinks, "campaign", preceedMetaPopups: false);
        _world.Wait(3);
        _world.Tap("UI/BattleEndScreen_PlayAgain");
        // Both callbacks append to one text, so calling the two of them would give a longer word
        // and fail as well.
        Assert.Equal(expected, told);
    }

    /// <summary>What can be done comes before what came nearer, and that before all else.</summary>
    [Fact]
    public void HeroesWhoCanBecomeBetterStandFirst()
    {
        var player = new BattleStartPage().Begin(BattleStartPage.First).Player;
        // A fresh player has no steps at all, so whatever is found later comes from the shards,
        // upgrades and gold handed out here.
        Assert.Empty(HeroStep.Find(player, [], 3));
        var heroes = player.UnitProgression.GetUnlockedUnits();
        // Five shards against one: without any loot, the hero with more of them comes first.
        foreach (var (hero, shards) in ((string, int)[])[(heroes[0].Id, 5), (heroes[1].Id, 1)])
            player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero, shards);
        Assert.Equal([heroes[0].Id, heroes[1].Id], HeroStep.Find(player, [], 3).ConvertAll(step => step.UnitId));
        // The single shard just won lifts the second hero above the first, although he still has
        // fewer.
        LootReward won = new() { Reward = Reward.ForResource(ResourceCategory.Shards, heroes[1].Id, 1) };
        Assert.Equal([(heroes[1].Id, true), (heroes[0].Id, false)], HeroStep.Find(player, [won], 3).ConvertAll(step => (step.UnitId, step.CameNearer)));
        player.UpgradeProgression.AddUpgradeLocally(heroes[0].GetUpgrades()[0].UpgradeId!, 1);
        // The first hero can now use an upgrade. A step that is ready beats one that merely came
        // nearer, even if only one step is asked for.
        Assert.Equal((HeroStepKind.Upgrade, true), HeroStep.Find(player, [won], 1).ConvertAll(step => (step.Kind, step.IsReady)).Single());
        // Shards alone earn no star.
        player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, heroes[1].Id, 100);
        Assert.Equal(HeroStepKind.Star, HeroStep.Find(player, [], 1)[0].Kind);
        // Without the last argument a star step leads. Naming the first hero there puts his step
        // in front.
        Assert.Equal(heroes[0].Id, HeroStep.Find(player, [], 1, [heroes[0].Id])[0].UnitId);
        // Adding the negative of the present amount brings gold to zero. The second hero still has
        // his shards but cannot pay for the star, so he drops out of the list.
        player.resourceProgression.AddResourceLocally(ResourceType.gold, -player.resourceProgression.GetResourceAmount(ResourceType.gold));
        Assert.DoesNotContain(HeroStep.Find(player, [], 3), step => step.UnitId == heroes[1].Id);
    }

    [Fact]
    public void AnUpgradeIsForWhoeverGainsMostByIt()
    {
        var player = new BattleStartPage().Begin(BattleStartPage.First).Player;
        var heroes = player.UnitProgression.GetUnlockedUnits();
        // A single piece is handed out that fits several heroes, so the search has to choose one
        // of them.
        player.UpgradeProgression.AddUpgradeLocally(heroes[0].GetUpgrades()[0].UpgradeId!, 1);
        var best = heroes.MaxBy(hero => hero.GetUpgradeStat(0))!;
        // The hero who gains most must not also be the strongest. Otherwise the next check would
        // pass even if the choice went by power.
        Assert.NotEqual(best.Id, heroes.MaxBy(hero => hero.GetPower())!.Id);
        Assert.Equal(best.Id, HeroStep.Find(player, [], 1)[0].UnitId);

        // To whoever lacks less for the next rank it is worth more, and nobody else is led to use it up. Two are enough for both.
        var (id, near) = (heroes[0].GetUpgrades()[0].UpgradeId!, heroes.First(hero => hero.Id != best.Id && hero.GetUpgrades()[0].UpgradeId == best.GetUpgrades()[0].UpgradeId));
        // This is another slot of the same hero, holding a different upgrade that his level
        // already allows. Filling it leaves him with one fewer to find for his next rank.
        var other = near.GetUpgrades().First(it => it.UpgradeId != id && near.GetUpgradeLevelRequirement(it.Index) <= near.GetXp().CurrentLevel);
        player.resourceProgression.AddResourceLocally(ResourceType.gold, 1000);
        player.UpgradeProgression.AddUpgradeLocally(other.UpgradeId!, 1);
        player.UnitProgression.ApplyUpgrade(near.Id, other.Index);
        // Invalidating comes after all changes, so that the answers below are worked out from the
        // new state.
        player.ImprovementCalculator.Invalidate();
        // Only one piece is there, so only the hero nearer to his rank is offered it, and no
        // longer the one who gains most.
        Assert.Equal([near.Id], Offered());
        // Whoever looks at the slot all the same sees that it can be filled, and the badge of the hero counts it.
        Assert.Equal((ImprovementLevel.Green, OperationRequirements.Ready), (player.ImprovementCalculator.GetForUnitUpgrade(best.Id, 0).Level, best.CanUpgradeBeApplied(0)));
        Assert.Equal(ImprovementLevel.Green, player.ImprovementCalculator.GetForUnit(best.Id).Level);
        // As many pieces are added as this hero has slots for them, on top of the one from the
        // start. If he needs one, there are now two, and the other hero gets his turn after him.
        player.UpgradeProgression.AddUpgradeLocally(id, near.GetUpgrades().Count(it => it.UpgradeId == id));
        Assert.Equal([near.Id, best.Id], Offered().Take(2));

        // Nine is a generous limit, so that no upgrade step is cut off by steps of other kinds,
        // which are filtered out here.
        List<string> Offered() => HeroStep.Find(player, [], 9).FindAll(step => step.Kind == HeroStepKind.Upgrade).ConvertAll(step => step.UnitId);
    }

    /// <summary>The first battles lead on to the next one, with no way to the heroes.</summary>
    [Theory, InlineData(1, "can use it after battle 2"), InlineData(2, "can use it now")]
    public void ANewUpgradeIsPromisedForWhenItCanBeApplied(int won, string words)
    {
        // The tooltip is compared with finished English sentences and not with terms, so the texts
        // have to be loaded first.
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        BattleStartPage.Win(menus, won);
        var upgrade = menus.Player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!;
        // Plenty of upgrades and gold are given, so that only the number of battles won can delay
        // the use: after one win it waits for battle 2, after two it is possible now.
        menus.Player.UpgradeProgression.AddUpgradeLocally(upgrade, 9);
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 1000);
        // Any reward tile will do, as it is given a new reward before it is tapped.
        var tile = SceneObject.FindAll<RewardWidget>()[0];
        tile.Show(Reward.ForUpgrade(upgrade, 1), default);
        tile.HandleOnTapped(tile.SceneObject);
        Assert.Contains(words, ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines, StringComparison.Ordinal);
    }

    /// <summary>Whoever goes from battle to battle would not learn of it at home.</summary>
    [Fact]
    public void ANewPowerLevelIsToldOnTheWayToTheNextBattle()
    {
        var menus = RiseInBattle();
        // Battles count from zero here, so 3 is the fourth and the last of those RiseInBattle has
        // won. Leaving the result runs ComeBack, which brings the menus up again.
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 3, 3, null, [], [], true, () => ComeBack(menus), () => { }));
        _world.Wait(2);
        _world.Tap("UI/BattleEndScreen_Next");
        // The map counts the stars first.
        _world.Wait(5);
        // The pending step is already used up while the power level is on show, so it must have
        // been handed on. The check further down shows that the preview still opens.
        Assert.Equal((ScreenType.BattleCampaign, false, true), (menus.navigation.GetCurrentScreen(), menus.powerLevelUp.Get()!.IsHidden(), menus.AfterVictory == null));
        // The way leads on to where the player wanted to go.
        Assert.True(menus.battlePreviewPopup.Get()!.IsHidden());
        // The back key leads through the celebration one step at a time. The limit of 9 ends the
        // loop if the popup never closes, and the check after it then fails.
        for (var i = 0; i < 9 && !menus.powerLevelUp.Get()!.IsHidden(); i++)
        {
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait();
        }
        Assert.False(menus.battlePreviewPopup.Get()!.IsHidden());
    }

    [Fact]
    public void AfterBattlesOfOtherModesANewPowerLevelWaitsAtHome()
    {
        var menus = RiseInBattle();
        // The destination has to be set before the menus come back, since ComeBack goes to
        // whichever screen is chosen by then.
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_WAVES, false);
        ComeBack(menus);
        _world.Wait(5);
        Assert.Equal((ScreenType.Waves, true), (menus.navigation.GetCurrentScreen(), menus.powerLevelUp.Get()!.IsHidden()));
        // Nothing is celebrated on the waves screen, but it is not lost: the first visit home
        // shows it.
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        Assert.False(menus.powerLevelUp.Get()!.IsHidden());
    }

    /// <summary>
    /// Gives the state right after a battle: four battles won, power levels earned but not yet
    /// celebrated, and no menu open. The order matters, as the menus are hidden last and the caller
    /// decides how they return.
    /// </summary>
    private static MenuSystems RiseInBattle()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        BattleStartPage.Win(menus, 4);
        BattleStartPage.EarnPowerLevels(menus.Player);
        menus.HideAllMenus();
        return menus;
    }

    /// <summary>
    /// Stands for the return from a battle to the menus, either as the callback of a result or
    /// called directly.
    /// </summary>
    private static void ComeBack(MenuSystems menus)
    {
        menus.HideAllMenus();
        menus.viewCommandExecutor.ToInitialScreenAfterLoading(inhibitOpeningQuestScreen: true);
    }

    [Fact]
    public void ThePowerIsThatOfThoseWhoWillStandThere()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        var (units, campaign) = (menus.Player.UnitProgression, menus.Player.campaignProgressions.GetFunnelCampaign());
        // The number of spawn points decides how many heroes fight, and it is also part of the key
        // under which the lineup is saved.
        var places = campaign.GetCampaignBattle(9)!.spawnpoints;
        var weakest = units.GetUnlockedUnits().OrderBy(unit => unit.GetPower()).Take(places).ToList();
        // If the weakest and the strongest lineup had the same power, the label could not tell
        // which of them was counted.
        Assert.NotEqual(units.GetStrongestPlayerUnits(places).Sum(units.GetPowerForUnit), weakest.Sum(unit => unit.GetPower()));
        // The saved lineup is keyed by campaign and number of places, such as an id followed by
        // "_5". With another key the preview would not find it.
        units.SetBattleLineupLocally($"{campaign.CampaignId}_{places}", [.. weakest.Select(unit => unit.Id)]);
        new ShowCampaignBattlePreviewPopupCommand(menus).Execute(campaign.CampaignId, 9, campaign.CampaignType);
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<PowerBalance>().Single().GetInChildren<TextLabel>(), label => label.Text == Numbers.Write(weakest.Sum(unit => unit.GetPower())));
        // Who has joined since last time is not forgotten unnoticed, and one tap puts him in.
        Assert.True(TellsOfStronger());
        var strongest = units.GetStrongestPlayerUnits(1).Single();
        _world.Tap("UI/BattlePreviewPopup_StrongerAtHome_Take");
        // The strongest hero is in, and there are still as many different heroes as places, so he
        // replaced somebody and nobody stands there twice.
        Assert.Equal((true, places), (units.GetBattleLineup($"{campaign.CampaignId}_{places}").Contains(strongest), units.GetBattleLineup($"{campaign.CampaignId}_{places}").Distinct().Count()));
        // With the strongest lineup saved there is nobody better at home, and the hint must stay
        // away.
        Assert.False(Again(units.GetStrongestPlayerUnits(places)));

        bool Again(IEnumerable<string> lineup)
        {
            units.SetBattleLineupLocally($"{campaign.CampaignId}_{places}", [.. lineup]);
            new ShowCampaignBattlePreviewPopupCommand(menus).Execute(campaign.CampaignId, 9, campaign.CampaignType);
            return TellsOfStronger();
        }

        // The label may exist while it is switched off, so it counts only if it is active in the
        // hierarchy.
        bool TellsOfStronger() => menus.battlePreviewPopup.Get()!.GetInChildren<Localize>().Any(text => text.Term == "UI/BattlePreviewPopup_StrongerAtHome" && text.SceneObject.ActiveInHierarchy);
    }

    /// <summary>Two heroes are to fight, and somebody waits at home. Whom the battle demands cannot make room.</summary>
    [Theory]
    [InlineData("", 15, "c for a")]
    [InlineData("", 10, null)]
    [InlineData("a", 15, null)]
    [InlineData("a", 25, "c for b")]
    [InlineData("a b", 25, null)]
    public void SomebodyStrongerIsProposedForTheWeakestWhoMayStay(string required, int home, string? expected)
    {
        // Heroes a and b are to fight with 10 and 20; c waits with the power of the case. At 15 he
        // beats a. At 10 he is only equal, which is not enough.
        Dictionary<string, int> power = new() { ["a"] = 10, ["b"] = 20, ["c"] = home };
        // Only the questions that matter here get an answer. The ids are single letters, so
        // looking for one inside the text of required heroes is enough.
        var campaign = Answers.Create<ICampaignProgression>((asked, _) => asked switch
        {
            nameof(ICampaignProgression.IsDeploymentUnlocked) => true,
            nameof(ICampaignProgression.GetDeployableUnits) => power.Keys.Select(id => new CampaignUnit { Id = id, Required = required.Contains(id), Unlocked = true }).ToList(),
            nameof(ICampaignProgression.GetBattleRestrictions) => new CampaignBattleRestrictions { RequiredUnits = [.. required.Split(' ', StringSplitOptions.RemoveEmptyEntries)] },
            _ => null,
        });
        var units = Answers.Create<IUnitProgression>((asked, given) => asked == nameof(IUnitProgression.GetPowerForUnit) ? power[(string)given[0]] : null);
        // If a is required, c must beat the 20 of b: 15 is too little, 25 will do. If both are
        // required, nobody can go. The pattern does not match null, so no proposal becomes null
        // and can be compared.
        Assert.Equal(expected, LineupHelper.FindStrongerAtHome(campaign, 0, units, ["a", "b"]) is var (hero, other) ? $"{hero} for {other}" : null);
    }

    [Fact]
    public void TheEnergyThatIsLeftIsSeenBeforeABattleWhateverPageLiesBelow()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        menus.battlePreviewPopup.Get()!.HandleOnCloseTapped();
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        _world.Wait();
        // The page of heroes shows no energy, so if the bar shows it later, the popup has asked
        // for it.
        Assert.False(menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.Stamina));
        menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, 0, KalnBattle.CampaignType.Standard);
        _world.Wait();
        Assert.True(menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.Stamina));
        // A blurred picture takes the place of what lies behind a popup.
        var (bar, popup) = (menus.resourcesBar.Get()!.Get<Canvas>()!, menus.battlePreviewPopup.Get()!.Get<Canvas>()!);
        // Being shown is not enough: the bar must also be sorted above the popup. After closing,
        // both the content and the order have to return to what they were.
        Assert.True(bar.SortingOrder > popup.SortingOrder);
        menus.battlePreviewPopup.Get()!.HandleOnCloseTapped();
        _world.Wait();
        Assert.False(menus.resourcesBar.Get()!.IsShown(ResourceBarContentType.Stamina));
        Assert.True(bar.SortingOrder < popup.SortingOrder);
    }

    /// <summary>Energy comes back meanwhile.</summary>
    [Fact]
    public void WhatIsLeftIsCountedAsLongAsABattleIsReadAbout()
    {
        // In a wide window the popup shows the amounts itself, so the window is made wide before
        // the page opens.
        Display.Size = new(1600, 900);
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        _world.Wait();
        // The amount changes while the popup is already open, and the label has to follow without
        // being opened again.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 77);
        _world.Wait(2);
        Assert.Contains(menus.battlePreviewPopup.Get()!.GetInChildren<TextLabel>(), it => it.Text == "77");
    }

    [Fact]
    public void WhatAnEventChangesInBattleIsToldBeforeIt()
    {
        var menus = new LiveEventsPage().Begin(LiveEventsPage.BeforeBattle);
        _world.Wait();
        Assert.Contains(menus.battlePreviewPopup.Get()!.GetInChildren<Localize>(), text => text.Term == "LiveEvents/ruleBombs" && text.SceneObject.ActiveInHierarchy);
        // A second page without the event is opened in the same world. It shows that the text
        // depends on the event and is not simply always there.
        menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        _world.Wait();
        Assert.DoesNotContain(menus.battlePreviewPopup.Get()!.GetInChildren<Localize>(), text => text.Term == "LiveEvents/ruleBombs" && text.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void BeforeAHardBattleWhatHelpsIsATapAway()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        _world.Wait();
        _world.Tap("UI/HeroStep_Go");
        Assert.Equal((true, ScreenType.HeroDetails), (menus.battlePreviewPopup.Get()!.IsHidden(), menus.navigation.GetCurrentScreen()));
    }

    [Fact]
    public void ARaidTellsWhatIsMissingAndAnEasyBattleNeedsNoHelp()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.Raidable);
        var (there, missing) = (Theme.Color("white"), Theme.Color("enemy+35"));
        // The price consists of two numbers, energy first and tickets second. Taking away the
        // tickets and then the energy turns them red one after the other.
        Assert.Equal([there, there], Colors(9));
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 0);
        Assert.Equal([there, missing], Colors(9));
        menus.Player.staminaProgression.Spend(menus.Player.staminaProgression.GetCurrentAmount());
        Assert.Equal([missing, missing], Colors(9));
        Assert.NotEmpty(Taps.Buttons("UI/HeroStep_Go"));
        // The colours do not matter here; the call only opens the preview of the first battle,
        // where no help is offered.
        Colors(0);
        Assert.Empty(Taps.Buttons("UI/HeroStep_Go"));

        Color[] Colors(int battle)
        {
            menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(menus.Player.campaignProgressions.GetFunnelCampaign().CampaignId, battle, KalnBattle.CampaignType.Standard);
            _world.Wait();
            // Only labels that are whole numbers belong to the price, so the caption of the button
            // is left out.
            return [.. Taps.Buttons("UI/BattlePreviewPopup_Raid").Single().GetInChildren<TextLabel>().Where(label => int.TryParse(label.Text, out _)).Select(label => label.Color)];
        }
    }

    [Fact]
    public void AnUpgradeThatTheResultOffersIsOpenWhenTheMenusComeUp()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        var player = menus.Player;
        // One fitting upgrade gives the result screen something to offer.
        player.UpgradeProgression.AddUpgradeLocally(player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!, 1);
        menus.HideAllMenus();
        menus.battleResult.Get()!.Show(new(player.campaignProgressions.GetFunnelCampaign(), 0, 3, null, [], [], true, () =>
        {
            menus.HideAllMenus();
            menus.viewCommandExecutor.ToInitialScreenAfterLoading(inhibitOpeningQuestScreen: true);
        }, () => { }));
        // It can be read at once, but nothing is left before all has been seen.
        foreach (var isSeen in (bool[])[false, true])
        {
            // The waits add up: after 1 second the button is there but its group does not react,
            // and 3 seconds later it does.
            _world.Wait(isSeen ? 3 : 1);
            Assert.Equal(isSeen, Taps.Buttons("UI/HeroStep_Go").Single().GetInParents<CanvasGroup>()!.Interactable);
        }
        _world.Tap("UI/HeroStep_Go");
        _world.Wait();
        Assert.Equal(ScreenType.HeroDetails, menus.navigation.GetCurrentScreen());
        // The hero's page alone would not be enough; the popup for applying the upgrade has to be
        // open on it too.
        Assert.Contains(SceneObject.FindAll<ApplyUpgradePopup>(), popup => !popup.IsHidden());
    }

    /// <summary>
    /// Six won and the third replayed (index 2) leads to battle 7, the first not yet won. With 30
    /// won, it is simply the one after the replayed battle, number 4.
    /// </summary>
    [Theory, InlineData(6, 2, 7), InlineData(3, 2, 4), InlineData(30, 2, 4)]
    public void AfterABattleComesTheFirstThatWasNeverWon(int won, int playedAgain, int next)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        BattleStartPage.Win(menus, won);
        menus.HideAllMenus();
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), playedAgain, 3, null, [], [], true, () => { }, () => { }));
        _world.Wait(2);
        _world.Tap("UI/BattleEndScreen_Next");
        // The callback for leaving is empty here, so the test takes the pending step itself.
        menus.AfterVictory!();
        // The space before the number keeps battle 17 from passing for battle 7.
        Assert.Contains(menus.battlePreviewPopup.Get()!.GetInChildren<TextLabel>(), label => label.Text.EndsWith($" {next}", StringComparison.Ordinal));
    }

    /// <summary>Its buttons come last, and the back key never leads on.</summary>
    [Fact]
    public void AResultIsSeenBeforeItIsLeft()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        var left = 0;
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 0, 3, null, [], [], true, () => left++, () => { }));
        // The first tap on "Next" comes too early and changes nothing; the second, one wait later,
        // leaves. Each round presses the back key first, and that must not leave even when the
        // buttons are ready.
        foreach (var timesLeft in (int[])[0, 1])
        {
            _world.Wait();
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            Assert.Equal(0, left);
            _world.Tap("UI/BattleEndScreen_Next");
            Assert.Equal(timesLeft, left);
        }
    }

    [Fact]
    public void WhoeverCameFromAHeroIsNotPromisedTheNextBattle()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        // The hero is named before the result is shown, as he would be if the battle had been
        // started from his page.
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, "sarmaAlmoric", false);
        var hasLeft = false;
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 0, 3, null, [], [], true, () => hasLeft = true, () => { }));
        _world.Wait(2);
        _world.Tap("UI/BattleEndScreen_Next");
        // Leaving remembers the hero to return to, and no next battle is pending.
        Assert.Equal((true, "sarmaAlmoric"), (hasLeft, menus.visualQuery.HeroAfterBattle));
        Assert.Null(menus.AfterVictory);
        // Whoever has seen enough of the hero can still go on along the road.
        _world.Tap("UI/BattleResult_Map");
        // Choosing the map forgets the hero, so the way no longer leads back to him.
        Assert.Null(menus.visualQuery.HeroAfterBattle);
    }

    /// <summary>Two ways to one page are one too many, but how near the hero has come is what the battle was for.</summary>
    [Theory, InlineData(5, true), InlineData(100, false)]
    public void WhatAHeroStillLacksIsToldAboveTheWayToHim(int shards, bool isTold)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        // With 5 shards the hero still lacks some and the step is shown; with 100 there is nothing
        // left to tell.
        menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, "sarmaAlmoric", shards);
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, "sarmaAlmoric", false);
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 0, 3, null, [], [], true, () => { }, () => { }));
        _world.Wait();
        Assert.Equal(isTold, SceneObject.FindAll<HeroStepWidget>().Any(it => it.ActiveAndEnabled));
    }

    /// <summary>Whoever left places empty is told so first.</summary>
    [Theory, InlineData(0, 3), InlineData(5, 4)]
    public void ALostBattleGivesAdviceWhereNoHeroCanBecomeBetter(int places, int lines)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 0, 0, null, [], [], true, () => { }, () => { }, Places: places));
        _world.Wait();
        // Each active piece of advice is represented by its first label, and empty ones are
        // dropped, so the count is that of the lines the player can read.
        var advice = SceneObject.FindAll<WhereToFindLocationWidget>().Where(it => it.ActiveAndEnabled).Select(it => it.GetInChildren<TextLabel>()[0].Text).Where(text => text != "").ToList();
        // With 5 empty places there is one line more, and it comes first. With none the first line
        // must be something else, as the comparison is expected to be false.
        Assert.Equal((lines, places > 0), (advice.Count, advice[0] == HudTexts.Format("UI/BattleResult_TakeAll", 0, places)));
    }

    /// <summary>Also levels that open nothing.</summary>
    [Fact]
    public void HeroesRiseThroughEachLevelAndAreCelebrated()
    {
        HashSet<string> seen = [];
        ShowResult(stars: 3, null, At(1), At(4));
        var hero = SceneObject.FindAll<HeroResultWidget>().Single();
        Assert.False(IsLit());
        // Forty steps of 0.1 seconds watch the hero for four seconds. All texts seen on the way
        // are collected, since a level may be visible only for a moment.
        for (var i = 0; i < 40; i++)
        {
            _world.Wait(0.1f);
            seen.UnionWith(hero.GetInChildren<TextLabel>().Select(label => label.Text));
        }
        // The expected set comes first, and further texts do no harm. Levels 2 and 3 must have
        // been shown on the way to 4, not skipped.
        Assert.Superset(new HashSet<string> { "2", "3", "4" }, seen);
        Assert.True(IsLit());

        // The glow is recognised by its sprite, which is missing before the hero rises and present
        // afterwards.
        bool IsLit() => hero.GetInChildren<Image>().Any(image => image.Sprite == Art.SoftArt.Get("spot"));
        static UnitXp At(int level) => new() { CurrentLevel = new(level), MaxXpForLevel = 10, HasNextLevel = true, MaxLevel = new(50) };
    }

    /// <param name="place">Share of the hero's height, from the foot.</param>
    [Theory, InlineData(0.8f, false), InlineData(0.3f, true)]
    public void AFaceTellsWhoFoughtAndWhatStandsBelowWhatHeLearned(float place, bool isAboutExperience)
    {
        var menus = ShowResult(stars: 0, "sarmaAlmoric", default, default);
        _world.Wait();
        var hero = SceneObject.FindAll<HeroResultWidget>().Single().RectTransform.OnScreen();
        // The point is measured upwards from the lower edge: on a hero 200 high, 0.3 lies 60 above
        // the foot and 0.8 lies 160 above it.
        EventRouter.TapAt(new(hero.Center.X, hero.Min.Y + hero.Size.Y * place));
        _world.Wait();
        Assert.Equal(isAboutExperience, ((TooltipManager)menus.TooltipManager!).GetCurrentTooltip()!.GetInChildren<Localize>().Any(text => text.Term == "UI/UnitXp_Tooltip_Campaign"));
    }

    /// <summary>Only a defeat has no stars that could tell what they are given for.</summary>
    [Theory, InlineData(3, 5, false), InlineData(0, 5, true), InlineData(0, 0, false)]
    public void ADefeatTellsHowStarsAreWon(int stars, int location, bool hasButton)
    {
        ShowResult(stars, null, default, default, location);
        // A victory has no such button, and neither has a defeat in the very first battle,
        // location 0.
        Assert.Equal(hasButton, Taps.Buttons("Info").Any());
    }

    /// <summary>
    /// Opens a result with a single hero and empty callbacks. Without unitId he has no unit model,
    /// only the fixed id. One second has already passed on return, so callers look at a running
    /// animation and not at its beginning.
    /// </summary>
    private MenuSystems ShowResult(int stars, string? unitId, UnitXp before, UnitXp after, int location = 5)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        UnitEndResult hero = new() { UnitId = "sarmaAlmoric", UnitModel = unitId == null ? null : menus.Player.UnitProgression.GetUnit(unitId), XpBefore = before, XpAfter = after, TotalXpGained = 30 };
        menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), location, stars, null, [hero], [], true, () => { }, () => { }));
        _world.Wait(1);
        return menus;
    }

    [Fact]
    public void ShardsFromABattleTellHowNearTheirHeroIs()
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        var player = menus.Player;
        // The collection is disposable and is kept until the test ends, as the hero taken from it
        // is used up to the last line.
        using var all = player.UnitProgression.GetAllUnits();
        var hero = all.First(unit => unit.IsLocked() && !unit.IsMachineOfWar());
        // Seven is what the player owns after the battle, with the 3 won already among them. The
        // label must therefore show 7 of the needed amount, not 10.
        player.resourceProgression.AddResourceLocally(ResourceCategory.Shards, hero.Id, 7);
        LootReward won = new() { Reward = Reward.ForResource(ResourceCategory.Shards, hero.Id, 3) };
        menus.battleResult.Get()!.Show(new(player.campaignProgressions.GetFunnelCampaign(), 5, 3, null, [], [won], true, () => { }, () => { }));
        _world.Wait(4);
        // The costs come in nested groups; they are flattened, and the first entry for shards
        // gives the number needed.
        var needed = hero.GetUnitProgressionChangeOrUnlockCosts()!.SelectMany(costs => costs).First(cost => cost.Category == ResourceCategory.Shards).Amount;
        Assert.Contains(SceneObject.FindAll<RewardWidget>().Single().GetInChildren<TextLabel>(), label => label.Text == Numbers.Write(7, needed));
    }

    /// <summary>The next one comes in two hours, the last in nine.</summary>
    /// <param name="hours">After which no more come; 0 for tokens that always do.</param>
    [Theory]
    [InlineData(0, "RegenerationTime_Info")]
    [InlineData(9, "RegenerationTime_Info Regeneration_Info")]
    [InlineData(3, "RegenerationTime_Info_Some Regeneration_Info")]
    [InlineData(1, "RegenerationTime_Info_End")]
    public void BattleTokensTellWhenMoreCome(int hours, string expected)
    {
        var menus = new BattleStartPage().Begin(BattleStartPage.First);
        menus.HideAllMenus();
        // The widget is tested without a page, so it gets a canvas of its own.
        var canvas = new SceneObject("Tokens", typeof(Canvas), typeof(Raycaster));
        var it = StaminaTokensWidget.Create(canvas, 900, new WavesTokenWidgetVisuals());
        // One token takes 7200 seconds, the two hours until the next. With 0 hours the guarded
        // case does not match and the answer is null, which stands for tokens without an end.
        it.Init(Answers.Create<IAbstractStaminaProgression>((question, _) => question switch
        {
            nameof(IAbstractStaminaProgression.IsRegenerating) => true, nameof(IAbstractStaminaProgression.GetMaxAmount) => 5,
            nameof(IAbstractStaminaProgression.GetConfiguredStaminaRegenerationTime) => 7200, nameof(IAbstractStaminaProgression.TimeCurrentIncreaseStarted) => TimeSpan.FromHours(1),
            nameof(IAbstractStaminaProgression.TimeUntilNextIncrease) => TimeSpan.FromHours(2), nameof(IAbstractStaminaProgression.TimeUntilNextFullStamina) => TimeSpan.FromHours(9),
            nameof(IAbstractStaminaProgression.GetConfiguredStaminaRegenerationTimeLeft) when hours > 0 => TimeSpan.FromHours(hours), _ => null,
        }), menus.TooltipManager);
        it.Show();
        it.Get<Button>()!.Clicked.Send();
        _world.Wait();
        // If the supply ends after 9 hours, the last token still comes in time; after 3 hours only
        // some do; after 1 hour not even the next one, due in two. Cutting off the common prefix
        // keeps the expected texts short.
        Assert.Equal(expected, string.Join(' ', SceneObject.FindAll<Localize>().Where(text => text.ActiveAndEnabled && text.Term.StartsWith("UI/Token_Regeneration", StringComparison.Ordinal)).Select(text => text.Term["UI/Token_".Length..])));
        // Whoever has none left reads it most.
        Assert.Equal((hours != 1, 1), (it.TimeLeft.Text != "", it.Get<CanvasGroup>()?.Alpha ?? 1));
    }
}
