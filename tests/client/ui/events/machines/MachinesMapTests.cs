/*
 * Drives the map of the machines event from the player's side: pages are opened in a prepared
 * state, buttons are tapped by name, and the outcome is read from both the popups and the
 * progression. Each test starts with Open, which yields the world, the menus and the progression
 * of the same player, and disposes the world at its end. After a tap, the world has to be given
 * time with Wait before changed screens or states are read. Travel moves the player's time forward
 * where the end of the event matters.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class MachinesMapTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no player or made-up answer
    /// is carried from one case to the next.
    /// </summary>
    private readonly MachinesMapPage _page = new();

    /// <summary>
    /// The world is created before the page begins in it, and the units are unlocked before the
    /// first wait, so the screens have already settled on that roster when a test gets them. The
    /// caller owns the returned world and has to dispose it.
    /// </summary>
    private (World World, MenuSystems Menus, IMachinesOfWarEventProgression Machines) Open(string state, bool hasMachine = false)
    {
        World world = new(new(540, 960));
        var menus = _page.Begin(state);
        if (hasMachine) menus.Player.UnitProgression.Cheat_UnlockAll();
        world.Wait();
        return (world, menus, menus.Player.MachinesOfWarEventProgression);
    }

    [Fact]
    public void ARunTakesATokenAndASecondTap()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Start);
        using var _ = world;
        // Read before any tap, because the price is checked as a difference: with 3 tokens at
        // first, 2 must be left once the run has begun.
        var tokens = machines.GetStaminaProgression()!.GetCurrentAmount();
        // Who taps twice has not read what it costs.
        for (var i = 0; i < 2; i++) EventRouter.TapAt(Taps.Buttons("NextStep").First().RectTransform.OnScreen().Center);
        // No wait lies between the two taps above, so together they only ask for the confirmation.
        // The tap that follows this pause is the one that starts tier 0 and takes the token.
        _page.Player.Services.Settle();
        world.Wait();
        Assert.Null(machines.GetCurrentTier());
        world.Tap("NextStep");
        _page.Player.Services.Settle();
        world.Wait();
        Assert.Equal((0, tokens - 1), (machines.GetCurrentTier(), machines.GetStaminaProgression()!.GetCurrentAmount()));
        world.Tap("Node0");
        Assert.False(menus.machinesOfWarPreview.Get()!.IsHidden());
    }

    /// <summary>No map celebrates them any more.</summary>
    [Fact]
    public void NewHeroesAreGreetedElsewhereWhenTheEventEndsDuringItsBattle()
    {
        var (world, menus, _) = Open(MachinesMapPage.Battle);
        using var _ = world;
        // The saved data is what makes the map claim the greeting of new heroes for itself.
        // Opening the event after its end has to give that claim up, or the heroes would be
        // greeted nowhere.
        menus.MachinesOfWarMap.SaveBeforeBattleData(new(0, 0, 0, 0, null, false));
        Assert.True(menus.MachinesOfWarMap.ShouldSkipUnitUnlockSequence());
        _page.Player.Travel(TimeSpan.FromDays(30));
        menus.viewCommandExecutor.ToMachinesOfWarEvent(false);
        Assert.False(menus.MachinesOfWarMap.ShouldSkipUnitUnlockSequence());
    }

    /// <summary>Its tiers, or the map of a run that goes on.</summary>
    [Theory, InlineData(MachinesMapPage.Start, false), InlineData(MachinesMapPage.Battle, true)]
    public void AfterTheEventTheChosenMachineCanStillBeSeen(string state, bool isRunning)
    {
        var (world, menus, machines) = Open(state);
        using var _ = world;
        Assert.True(machines.GetVisibleLiveEvent(out var liveEvent, out var __));
        // Built while the event is still live, so that the same battle can be asked before and
        // after the end: a retry is allowed first and refused later.
        MachinesOfWarEventGameModeSource lost = new(menus.BattleMenus.CreateGameModeServices(), new ShowMachinesOfWarEventBattlePreviewPopupCommand(menus).CreateBattleData(0, 0)!);
        Assert.True(lost.CanRetryConsideringCostsAndOtherRequirements());
        // One hour past the remaining time lands just behind the end, where the event is in its
        // grace state and can still be opened.
        _page.Player.Travel(liveEvent.GetTimeLeft(menus.Player.TimeSource) + TimeSpan.FromHours(1));
        Assert.True(machines.HasLiveEventState(LiveEventState.Grace));
        menus.viewCommandExecutor.ToMachinesOfWarEvent(true);
        world.Wait();
        // Exactly one of the two screens may be visible: the campaign map for a run that goes on,
        // the tiers where none was started.
        Assert.Equal((isRunning, !isRunning), (!menus.machinesOfWarCampaign.Get()!.IsHidden(), !menus.machinesOfWarEvent.Get()!.IsHidden()));
        Assert.False(lost.CanRetryConsideringCostsAndOtherRequirements());
    }

    /// <summary>Everybody else is only told that it has to be reached.</summary>
    [Fact]
    public void DevelopersGetToALaterBattleByATap()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Battle);
        using var _ = world;
        // The last battle node of tier 0 is certain to lie beyond what this state has reached,
        // which the first TapBattle confirms.
        var last = machines.GetAllMapNodes(0).FindLast(it => it.MapNodeType == MapNodeType.incursionBattle)!.NodeIndex;
        Assert.Equal(MachineOfWarMapNodeState.NotReached, TapBattle());
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        Assert.Equal(MachineOfWarMapNodeState.Available, TapBattle());

        // Taps the node, then the battle button, and returns the node's state afterwards. The
        // preview is hidden at once so that the second call finds the map uncovered again.
        MachineOfWarMapNodeState TapBattle()
        {
            world.Tap($"Node{last}");
            world.Tap("UI/BattlePreviewPopup_Battle");
            world.Wait(4);
            // The battle is there to be fought now.
            Assert.False(menus.machinesOfWarPreview.Get()!.IsHidden());
            menus.machinesOfWarPreview.Get()!.ImmediatelyHide();
            return machines.GetNodeState(last);
        }
    }

    [Fact]
    public void ABattleBringsWhatIsToldBeforeWithTheBonusOfTheEvent()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Battle);
        using var _ = world;
        var machine = machines.GetChosenUnit()!;
        Assert.True(machines.GetVisibleLiveEvent(out var __, out var module));
        // The span from 0 to 9223372036854 keeps the bonus valid without regard to the current
        // time.
        module.ecBonus = new() { amount = 3, resourceId = machine, validFrom = "0", validUntil = $"{long.MaxValue / 1000000}" };
        var (plain, told) = (Count(machines.GetRewardsForLocation(0, 0)), Count(MachinesOfWarCommandHelper.GetRewards(machines, 0, 0)));
        // Has to be taken before the victory, since only the gain is compared. If the plain
        // rewards held 10 shards, 16 would have to be announced and 16 received.
        var before = GetShards();
        MachinesOfWarPage.Win(_page.Player, 1);
        Assert.Equal((plain + 6, told), (told, GetShards() - before));

        int Count(List<PossibleReward> rewards) => rewards.Where(it => it.Reward!.Id == machine).Sum(it => it.Reward!.Amount);
        int GetShards() => menus.Player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, machine);
    }

    /// <summary>No way leads from there to the page that tells of them otherwise.</summary>
    [Fact]
    public void DuringARunTheMapTellsOfTheDayAndTheBonus()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Battle);
        using var _ = world;
        Assert.True(machines.GetVisibleLiveEvent(out var __, out var module));
        module.ecBonus = new() { amount = 3, validFrom = "0", validUntil = $"{long.MaxValue / 1000000}" };
        // The bonus was set after the page had been filled, so the page must be filled again to
        // show it.
        menus.Refresh();
        world.Wait();
        // Terms are compared instead of the displayed text, which keeps the test independent of
        // the language. Labels that are inactive don't count as told.
        var told = SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term).ToList();
        Assert.Contains("UI/LegendaryEvent_ES_Day", told);
        Assert.Contains("UI/MoW_Event_Screen_EcBonusLabel", told);
    }

    [Fact]
    public void AGiftIsForThoseWhoAreChosenAndClosesTheOtherWay()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Fork);
        using var _ = world;
        world.Tap("Way1");
        var popup = menus.machinesOfWarEnhancement.Get()!;
        world.Tap("UI/MoW_Map_Gift_Confirm");
        Assert.Empty(machines.GetActiveEnhancements());
        // Two places are available. Heroes 0 and 1 take them, 2 is turned away, the second tap on
        // 0 frees a place, and 2 then gets it, which leaves 1 and 2.
        var heroes = popup.GetInChildren<HeroWidget>().Take(3).Select(it => it.UnitModel!.Id).ToList();
        // The third one finds no place.
        foreach (var hero in (int[])[0, 1, 2, 0, 2]) world.Tap($"ButtonPortrait_{heroes[hero]}");
        world.Tap("UI/MoW_Map_Gift_Confirm");
        world.Wait(5);
        Assert.Equal([heroes[1], heroes[2]], machines.GetActiveEnhancements().Values.Single().Units!);
        // Accepting the gift at one way discards node 2 and opens node 3, so the fork can't be
        // walked twice.
        Assert.Equal((MachineOfWarMapNodeState.Discarded, MachineOfWarMapNodeState.Available), (machines.GetNodeState(2), machines.GetNodeState(3)));
        Assert.Equal((1, 0), (popup.IsHidden() ? 1 : 0, Taps.Buttons("Way1").Count()));
        world.Tap("NextStep");
        Assert.False(menus.machinesOfWarPreview.Get()!.IsHidden());
    }

    [Fact]
    public void WhoIsWoundedMostIsHealedFirst()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Heal);
        using var _ = world;
        // The dead are left out, as they also lack full health but are not among those expected to
        // be healed here.
        var hurt = machines.GetAvailableUnits(0, null).Where(it => !it.IsFullHealth() && !it.IsDead()).Select(it => it.UnitModel.Id).ToList();
        Assert.NotEmpty(hurt);
        var first = menus.machinesOfWarEnhancement.Get()!.GetInChildren<HeroWidget>()[0].UnitModel!.Id;
        Assert.Contains(first, hurt);
        world.Tap($"ButtonPortrait_{first}");
        world.Tap("UI/MoW_Map_Gift_Confirm");
        // Nobody misses how the hero recovers.
        menus.machinesOfWarEnhancement.Get()!.HandleOnCloseTapped();
        // The attempt to close comes right after the confirmation and must have no effect while
        // the healing is shown.
        Assert.False(menus.machinesOfWarEnhancement.Get()!.IsHidden());
        world.Wait(5);
        Assert.True(machines.GetAvailableUnits(0, null).Find(it => it.UnitModel.Id == first)!.IsFullHealth());
        Assert.Equal(MachineOfWarMapNodeState.Completed, machines.GetNodeState(5));
    }

    [Fact]
    public void ARestThatWasChosenTwiceHealsTwice()
    {
        var (world, menus, machines) = Open(MachinesMapPage.Heal);
        using var _ = world;
        MachineOfWarActiveEnhancement rest = new(new(MachineOfWarEventEnhancementType.Regeneration, null, "EnhancementRegeneration", true, "rest"), 1, null);
        // Only the active enhancements are made up. The dictionary is built at each call from the
        // captured variable, so the later change of Stack reaches the next battle.
        _page.MadeUp.Answer<IMachinesOfWarEventProgression>((asked, _) =>
            asked == nameof(IMachinesOfWarEventProgression.GetActiveEnhancements) ? new Dictionary<string, MachineOfWarActiveEnhancement> { ["rest"] = rest } : null);
        ShowMachinesOfWarEventBattlePreviewPopupCommand command = new(menus);
        // Nodes without a battle yield null here, so this finds the first one that can be fought.
        var node = machines.GetAllMapNodes(0).First(it => command.CreateBattleData(0, it.NodeIndex) != null).NodeIndex;
        var once = GetGain();
        rest.Stack = 2;
        Assert.True(once > 0);
        // One point more is allowed for rounding: a gain of 10.6 counts as 10 once, but as 21 when
        // doubled.
        Assert.InRange(GetGain(), 2 * once, 2 * once + 1);

        // Of whoever was hurt most.
        int GetGain()
        {
            // Each call creates its own battle data. The cast to float matters for the order: 50
            // of 200 gives 0.25, where whole numbers would give 0 for everybody below full health.
            var battle = command.CreateBattleData(0, node)!;
            var hurt = battle.AvailableUnits.Where(it => !it.IsDead()).MinBy(it => it.RemainingHealth / (float)it.MaxHealth)!;
            // A lost battle is tried again with new wounds.
            hurt.RemainingHealth /= 2;
            // The gain is measured from the halved health. Halving also leaves room below the
            // maximum, so that a doubled gain isn't cut off at full health.
            return battle.RegeneratedUnitsRemainingHealthAfterBattleStart[hurt.UnitModel.Id] - hurt.RemainingHealth;
        }
    }

    /// <summary>The chest comes by itself, and a run that has nowhere to go leads back to the tiers.</summary>
    /// <param name="hasMachine">Its shards are not counted.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void TheLastVictoryOpensTheChestAndEndsTheRun(bool hasMachine)
    {
        var (world, menus, machines) = Open(MachinesMapPage.End, hasMachine);
        using var _ = world;
        world.Wait(6);
        Assert.False(menus.chestScreen.Get()!.IsHidden());
        // What the chest opens waits for the player, also where the page is filled anew behind it.
        menus.Refresh();
        // Node 9 must not appear as completed while the chest is still open, even after the
        // refresh.
        Assert.Equal(MachineOfWarMapNodeState.Available, SceneObject.FindAll<MachinesOfWarEventCampaignNodeButton>().First(it => it.Shown.Index == 9).Shown.State);
        for (var i = 0; i < 20 && !menus.chestScreen.Get()!.IsHidden(); i++)
        {
            // Taps the continue button when there is one and the middle of the screen otherwise.
            // The limit of 20 rounds lets a chest that never closes fail the test instead of
            // hanging it.
            EventRouter.TapAt(Taps.Buttons("UI/RewardPopup_Continue").FirstOrDefault()?.RectTransform.OnScreen().Center ?? Display.Size / 2);
            world.Wait();
        }
        Assert.Equal((MachineOfWarMapNodeState.Completed, RunStatus.BattlesCompleted), (machines.GetNodeState(9), machines.IsRunOver()));
        world.Wait(4);
        world.Tap("UI/MoW_Event_StartConfirmationPopup_Button_Confirm");
        // The confirmation ends the run, so no tier is current any more, while the progress it
        // earned remains as the highest reached tier.
        Assert.Null(machines.GetCurrentTier());
        Assert.Equal((1, false), (machines.GetHighestReachedTierForChosenUnit(), menus.machinesOfWarEvent.Get()!.IsHidden()));
        // It pays only once.
        string[] told = [.. SceneObject.FindAll<MachinesOfWarEventTierWidget>().Where(it => it.ActiveAndEnabled).OrderBy(it => it.Transform.Position.Y).Take(2).Select(tier =>
        {
            // The explanation is shown and read tier by tier. Both expected terms share the prefix
            // searched for, and the ending tells an opened chest from one still to be won.
            tier.GetInChildren<Explanation>().First(it => it.SceneObject.Name == "chest").ShowAtRest();
            return SceneObject.FindAll<Localize>().Last(it => it.ActiveAndEnabled && it.Term?.StartsWith("UI/MoW_Event_ChestOfTier", StringComparison.Ordinal) == true).Term!;
        })];
        Assert.Equal(["UI/MoW_Event_ChestOfTier_Open", "UI/MoW_Event_ChestOfTier"], told);
    }
}
