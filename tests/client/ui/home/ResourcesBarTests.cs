/*
 * Checks the bar with counters for gold, gems, energy and other resources: which counters stand in
 * it, what they show, and when a gain becomes visible. The main path is that a gain is queued at
 * the bar first, then added to the player's resources, and the counter holds it back until the
 * queued animation is executed and has arrived. The tests change the player's resources directly,
 * tell the menus or the bar about it, let the World run, and read the label of the counter. The
 * Shown helper at the end does that reading for most of them.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ResourcesBarTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Not each pair works in both directions: guildXp has a counter that names no resource in
    /// return. The resource machinesOfWarAmmo names no counter, so the way back is asked with the
    /// MachinesOfWarAmmo counter instead, and gives null too.
    /// </summary>
    [Theory]
    [InlineData(ResourceType.raidTicket, ResourceBarContentType.RaidTicket, ResourceType.raidTicket)]
    [InlineData(ResourceType.guildXp, ResourceBarContentType.GuildXp, null)]
    [InlineData(ResourceType.machinesOfWarAmmo, null, null)]
    public void CountersAndResourcesNameEachOther(ResourceType resource, ResourceBarContentType? counter, ResourceType? back) =>
        Assert.Equal((counter, back), (resource.ToResourceBarContentType(), (counter ?? ResourceBarContentType.MachinesOfWarAmmo).ToResourceType()));

    [Fact]
    public void AGainCountsWhenItArrives()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        var (resources, ends) = (menus.Player.resourceProgression, 0);
        var owned = resources.GetResourceAmount(ResourceType.gold);

        // Both gains are queued before the 57 are added. In this order the bar knows what to hold
        // back, and keeps showing the old amount after the refresh.
        var first = menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Gold, 50)!;
        var second = menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Gold, 7)!;
        resources.AddResourceLocally(ResourceType.gold, 57);
        menus.Refresh();
        _world.Wait();
        Assert.Equal(owned, Shown());

        first.Execute(new(270, 480, 0), () => ends++);
        second.Execute(new(270, 480, 0), () => ends++);
        // A gain can be let fly once. Running the first again adds neither gold nor a call of its
        // callback, so the count of ends is 2 and not 3.
        first.Execute(new(270, 480, 0), () => ends++);
        _world.Wait(0.3f);
        Assert.Equal((owned, 0), (Shown(), ends));
        _world.Wait(4);
        Assert.Equal((owned + 57, 2), (Shown(), ends));

        // What nobody sees is not waited for.
        Assert.Null(menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Dust, 5));
        // Dust has no counter in the bar at this moment. Asked directly, the bar still returns
        // something to execute, and its callback must run so that a caller who waits for it can go
        // on. This is the third end.
        menus.resourcesBar.Get()!.QueueManualAnimationTriggering(ResourceBarContentType.Dust, 5).Execute(default, () => ends++);
        menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Gold, 5);
        resources.AddResourceLocally(ResourceType.gold, 5);
        // The last queued gain is never executed. Hiding the bar lets go of it, so the counter
        // shows all 62 when the bar is back.
        menus.resourcesBar.Get()!.Hide();
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait(2);
        Assert.Equal((owned + 62, 3), (Shown(), ends));

        // Nor what nobody lets fly.
        menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Gold, 5);
        menus.viewCommandExecutor.ShowResourceBar(false);
        _world.Wait();
        Assert.Equal(owned + 62, Shown());

        static int Shown() => ResourcesBarTests.Shown(ResourceBarContentType.Gold);
    }

    [Theory]
    [InlineData(ResourceType.machinesOfWarAmmo, ResourceBarContentType.MachinesOfWarAmmo, 298, 0, "298/300", "300/300")]
    [InlineData(ResourceType.machinesOfWarAmmo, ResourceBarContentType.MachinesOfWarAmmo, 300, 0, "300/300", "300/300")]
    [InlineData(ResourceType.gems, ResourceBarContentType.Gems, 20, 95, "0", "5")]
    public void AGainIsNeverMoreThanThereIsRoomForNorLessThanNothingWhenItIsSpent(ResourceType type, ResourceBarContentType counter, int owned, int spent, string before, string after)
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        // Puts the ammunition into the third place, because Text needs exactly one counter of that
        // kind.
        menus.viewCommandExecutor.ShowResourceBarSlotsExclusively(null, ResourceBarSlot3.MachinesOfWarAmmo);
        var resources = menus.Player.resourceProgression;
        resources.SetResourceLocally(type, owned);
        menus.resourcesBar.Get()!.HandleOnGameStateUpdated(false);
        _world.Wait(2);

        var gain = menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(counter, 80)!;
        resources.AddResourceLocally(type, 80);
        // Spending comes after the gain and before it is shown. For the gems that makes 20 + 80 -
        // 95 = 5.
        resources.SetResourceLocally(type, resources.GetResourceAmount(type) - spent);
        menus.resourcesBar.Get()!.HandleOnGameStateUpdated(false);
        _world.Wait();
        // Taking the full 80 off would show 220 of 300 for the ammunition and -75 for the gems.
        // Just the 2 that fitted in may be held back, which gives 298, and the gems stop at 0.
        Assert.Equal(before, Text());
        gain.Execute(new(270, 480, 0));
        _world.Wait(4);
        Assert.Equal(after, Text());

        string Text() => SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == counter).GetInChildren<TextLabel>()[0].Text;
    }

    /// <summary>Not all at once, because the first one still runs.</summary>
    [Fact]
    public void AGainThatComesWhileAnotherRunsUpRunsUpToo()
    {
        var menus = new KalnHomePage().Begin("New");
        var resources = menus.Player.resourceProgression;
        resources.SetResourceLocally(ResourceType.gold, 100);
        menus.resourcesBar.Get()!.HandleOnGameStateUpdated(true);
        _world.Wait();
        for (var i = 0; i < 2; i++)
        {
            resources.AddResourceLocally(ResourceType.gold, 1000);
            menus.resourcesBar.Get()!.HandleOnGameStateUpdated(false);
            _world.Wait(0.2f);
            // At least 101 means that the counter has begun to run, at most 900 that it has not
            // jumped. In the second round a jump to the end of the first gain would already show
            // 1100.
            Assert.InRange(Shown(ResourceBarContentType.Gold), 101, 900);
        }
        _world.Wait(2);
        Assert.Equal(2100, Shown(ResourceBarContentType.Gold));
    }

    /// <summary>Only what was won is seen and heard as it comes.</summary>
    [Fact]
    public void EnergyThatCameByWaitingIsThereAtOnce()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait(1.5f);
        var (energy, player, counts) = (SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == ResourceBarContentType.Stamina), menus.Player.staminaProgression, 0);
        energy.OnCountUpStarted += () => counts++;
        // With all energy spent, the counter has to show a timer, and whatever is there later can
        // have come by waiting alone.
        player.Spend(player.GetCurrentAmount());
        menus.resourcesBar.Get()!.HandleOnGameStateUpdated(false);
        _world.Step();
        Assert.NotEqual("", energy.Timer);

        KalnCore.TimeManager.SetTimeTravel(TimeSpan.FromHours(1).Ticks, null);
        _world.Wait(1.2f);
        // The clock is shared by everything that uses TimeManager, so the hour is taken back
        // before the check, which might fail and end the test.
        KalnCore.TimeManager.SetTimeTravel(0, null);
        // Energy has come back, as the text no longer starts with "0/", but the event for counting
        // up was not raised.
        Assert.Equal((true, 0), (!energy.GetInChildren<TextLabel>()[0].Text.StartsWith("0/", StringComparison.Ordinal), counts));
    }

    [Fact]
    public void WhatQuestsGiveIsCountedWhenItWasSeen()
    {
        var menus = new QuestsPage().Begin(QuestsPage.Done);
        // Large amounts are shortened.
        menus.Player.resourceProgression.SetResourceLocally(ResourceType.gold, 100);
        menus.Refresh();
        _world.Wait();
        var before = All();
        // Once the chest of the quests is full, it comes first.
        for (var i = 0; i < 2 && !menus.Player.questProgression.HasPendingQuestLevelUp(); i++)
        {
            _world.Tap("UI/QuestScreen_Claim");
            // The quest has just been claimed and its rewards are not yet taken, so the bar must
            // still show the old amounts.
            Assert.Equal(before, All());
            _world.TakeRewards(menus);
            _world.Wait(4);
            var resources = menus.Player.resourceProgression;
            // What the player owns now is what the bar must show, and it is also the starting
            // point of the next round.
            before = (resources.GetResourceAmount(ResourceType.gold), resources.GetResourceAmount(ResourceType.gems));
            Assert.Equal(before, All());
        }

        static (int, int) All() => (Shown(ResourceBarContentType.Gold), Shown(ResourceBarContentType.Gems));
    }

    [Fact]
    public void ThoseWhoNeedSomethingHaveItCounted()
    {
        var commands = new KalnHomePage().Begin("New").viewCommandExecutor;
        _world.Wait();
        var asked = 0;
        // The callback belongs to the plus of the dust counter, which is tapped below and has to
        // call it exactly once.
        commands.ShowResourceBarDust(() => asked++);
        commands.ShowResourceActionAmount(ResourceBarContentType.Dust, 35);
        _world.Wait();
        var dust = SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == ResourceBarContentType.Dust);
        Assert.Contains(dust.GetInChildren<TextLabel>(), label => label.Text.Contains("35"));
        dust.OnPlusTapped!();
        Assert.Equal(1, asked);

        // The price of one thing does not stay for the next.
        commands.ShowResourceActionAmount(ResourceBarContentType.Gold, 777);
        _world.Wait();
        Assert.True(IsPriceShown());
        // Gold stays in the bar while another place changes from dust to the ascension resource.
        // Its price of 777 must go all the same.
        commands.ShowResourceBarItemAscensionResource(ItemRarity.Rare);
        _world.Wait();
        Assert.False(IsPriceShown());
        Assert.Equal((false, 0, false), (dust.ActiveAndEnabled, Shown(ResourceBarContentType.ItemAscension), commands.IsResourceBarHidden()));
        commands.HideResourceBar();
        _world.Wait();
        Assert.True(commands.IsResourceBarHidden());

        commands.DisableResourceBarInteraction();
        // Showing the bar again has to undo the blocked interaction, so each bar must have its
        // raycaster enabled.
        commands.ShowResourceBar(false);
        Assert.All(SceneObject.FindAll<ResourcesBar>(), bar => Assert.True(bar.Get<Raycaster>()!.Enabled));

        static bool IsPriceShown() =>
            SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == ResourceBarContentType.Gold).GetInChildren<TextLabel>().Any(label => label.Text.Contains("777"));
    }

    [Fact]
    public void EachPlaceOfTheBarChangesAlone()
    {
        var bar = new KalnHomePage().Begin("New").resourcesBar.Get()!;
        _world.Wait();
        // The changes build on each other, so each expected row depends on the ones before it.
        // Hiding guild credits brings raid tickets into the second place, while hiding
        // requisitions leaves it empty.
        foreach (var (change, expected) in ((Action, string)[])[
            (bar.HideSlot2, "Gold Stamina Gems"), (bar.ShowGuildCredits, "Gold GuildCredits Stamina Gems"), (() => bar.ShowSlot(ResourceBarSlot3.Dust), "Gold GuildCredits Dust Gems"),
            (bar.HideGuildCredits, "Gold RaidTicket Dust Gems"), (bar.ShowRequisitionOrders, "Gold Requisitions Dust Gems"), (bar.HideRequisitionOrders, "Gold Dust Gems"),
            (bar.HideStamina, "Gold Gems"), (bar.ShowElderShopCurrency, "Gold ElderShopCurrency Gems"), (bar.HideDust, "Gold RaidTicket Stamina Gems")])
        {
            change();
            // The order among siblings is compared as well as the set of counters, and without a
            // wait, so each change must be complete when its call returns.
            Assert.Equal(expected, string.Join(' ', SceneObject.FindAll<ResourceBarWidget>().Where(it => it.ActiveAndEnabled).OrderBy(it => it.Transform.SiblingIndex).Select(it => it.ResourceType)));
        }
    }

    /// <summary>Before that, one way leaves the bar as it is and the other has something else in that place.</summary>
    [Fact]
    public void AmmunitionIsCountedOnceAMachinePaysWithIt()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        var (commands, units) = (menus.viewCommandExecutor, menus.Player.UnitProgression);
        commands.ShowResourceBarSlotsExclusively(ResourceBarSlot2.RaidTicket, null);
        // The left call runs first and finds the raid tickets set above. The names come in the
        // order of the enum and not of the bar, which is why Stamina stands before GuildCredits.
        Assert.Equal(("RaidTicket", "Stamina GuildCredits"), (Ammunition(), AmmunitionOrEnergy()));

        var machine = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: false, excludeMachinesOfWar: false).First(units.PaysWithAmmunition);
        // One pending unlock has to be there before the next call can use it to unlock the
        // machine.
        menus.Player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, machine, 1);
        units.AscentOrEvolveOrUnlockUnit(machine);
        Assert.Equal(("GuildCredits MachinesOfWarAmmo", "GuildCredits MachinesOfWarAmmo"), (Ammunition(), AmmunitionOrEnergy()));

        string Ammunition()
        {
            commands.ShowResourceBarMachinesOfWarAmmoInIfNecessary(ResourceBarSlot2.GuildCredits);
            return Between();
        }

        string AmmunitionOrEnergy()
        {
            commands.ShowResourceBarMachinesOfWarAmmoOrAlternativeIfNecessary(ResourceBarSlot2.GuildCredits, ResourceBarSlot3.Stamina);
            return Between();
        }

        // Gold and gems stand on either side.
        string Between() => string.Join(' ', Enum.GetValues<ResourceBarContentType>().Where(menus.resourcesBar.Get()!.IsShown).Except([ResourceBarContentType.Gold, ResourceBarContentType.Gems]));
    }

    [Fact]
    public void TheTabsThatComeBackAreTheSame()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        var tabs = menus.tabs.Get()!;
        foreach (var isHidden in (bool[])[true, false])
        {
            if (isHidden) menus.viewCommandExecutor.HideTabs();
            else menus.viewCommandExecutor.ShowTabs();
            _world.Wait();
            Assert.Equal(isHidden, tabs.IsHidden());
        }
        // Hiding and showing must keep the same object, so that references to the tabs stay valid.
        Assert.Same(tabs, menus.tabs.Get());
    }

    [Fact]
    public void WithCheatsATapBringsPlentyAndTheNextLeavesOne()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        var (gold, owned) = (SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == ResourceBarContentType.Gold), Shown(ResourceBarContentType.Gold));
        // Without cheats a tap on the counter leaves the gold as it was.
        Assert.Equal(owned, Tap());

        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        // The elements are evaluated from left to right, and each one taps. The amount switches
        // between a million and one, starting with the million.
        Assert.Equal([1_000_000, 1, 1_000_000, 1], [Tap(), Tap(), Tap(), Tap()]);
        Assert.Equal(1, Shown(ResourceBarContentType.Gold));

        int Tap()
        {
            EventRouter.TapAt(gold.RectTransform.OnScreen().Center);
            _world.Wait();
            return menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold);
        }
    }

    [Fact]
    public void AResourceLooksTheSameAsRewardAsPriceAndInTheBar()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        var counter = SceneObject.FindAll<ResourceBarWidget>().First(it => it.ActiveAndEnabled);
        var price = CostButton.Create("", "button", counter.Transform.Parent!, () => { });
        foreach (var content in Enum.GetValues<ResourceBarContentType>())
        {
            var type = ResourceBarWidget.TypeOf(content);
            // Contents without a resource type are left out, except energy, which has its own kind
            // of reward and cost.
            if (type == null && content != ResourceBarContentType.Stamina) continue;
            var reward = type == null ? Reward.ForStamina("stamina", 1) : Reward.ForResource(type.Value, 1);
            // The picture of the reward is the measure; the counter and the price button must each
            // contain an image with the same sprite.
            var picture = RewardKinds.Of(reward).Look(reward, menus.Player).Picture;
            Assert.NotNull(picture);
            counter.Init(content, () => 1);
            // Rewards grow into heaps; a price does not.
            price.Show(type == null ? Cost.Energy(5_000) : Cost.Of(type.Value, 5_000));
            // The content stands on both sides so that a failure tells which one it was.
            Assert.Equal((content, true, true), (content, Shows(counter), Shows(price)));

            bool Shows(Component it) => it.GetInChildren<Image>().Any(image => image.Sprite == picture);
        }
    }

    /// <summary>
    /// The first label of the counter holds its amount. Spaces between groups of digits are taken
    /// out before parsing, but a shortened amount or a text such as "298/300" would make it throw,
    /// and so would two counters of the same type.
    /// </summary>
    private static int Shown(ResourceBarContentType type) => int.Parse(SceneObject.FindAll<ResourceBarWidget>().Single(it => it.ResourceType == type).GetInChildren<TextLabel>()[0].Text.Replace(" ", ""));
}
