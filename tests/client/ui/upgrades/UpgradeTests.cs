/*
 * Checks how upgrades are put into a hero, how they are made from parts, and how the popups for
 * both lead on and back. Tests start either from a rich hero's page, through BeginWithRichHero, or
 * from an UpgradesPage in a given state. GiveAllFor or AddUpgradeLocally then supplies what is
 * missing directly on the model, and taps or handlers do the rest. Results are read from the hero
 * and the upgrade amounts as well as from the popups. Several tests tap twice at one point, where
 * the time between the taps decides what may happen.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class UpgradeTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>From one rank to the next on the hero's page: each empty place opens what fills it, and the last one leads to the promotion.</summary>
    [Fact]
    public void TapsLeadAHeroToTheNextRanks()
    {
        var (menus, player, hero) = BeginWithRichHero();
        var wasCrafted = false;
        _world.Wait();
        // At most three promotions are played, fewer if the hero reaches the highest rank before
        // that.
        for (var rank = 0; rank < 3 && !hero.IsMaxRank(); rank++)
        {
            foreach (var upgrade in hero.GetUpgrades())
            {
                // Decides which popup the place opens, and so which button has to be tapped
                // further down.
                var isCraftable = player.UpgradeProgression.IsCraftable(upgrade.UpgradeId!);
                Tap(upgrade);
                // Nobody has any of it yet: there is a way to it, but not into the place.
                Assert.False(hero.GetUpgrades()[upgrade.Index].Applied);
                ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
                _world.Wait();
                // Given only now, after the first tap has shown that an empty-handed player gets
                // the popup but puts nothing in.
                GiveAllFor(upgrade, player);
                Assert.Equal(OperationRequirements.Ready, hero.CanUpgradeBeApplied(upgrade.Index));
                Tap(upgrade);
                _world.Tap(isCraftable ? "UI/CraftableUpgrades_Button_Apply" : "UI/ApplyUnitUpgradePopup_Apply");
                // Asks the hero again by index and does not rely on the upgrade taken before the
                // tap.
                Assert.True(hero.GetUpgrades()[upgrade.Index].Applied);
                wasCrafted |= isCraftable;
            }
            _world.Tap("UI/HeroDetailsScreen_Promote");
            _world.Wait(3);
            // The hero starts at rank 0, so the first pass must end at rank 1 and the third at
            // rank 3.
            Assert.Equal(rank + 1, hero.GetRank());
        }
        // Makes sure that the way through crafting was walked at least once. Without it the test
        // could pass on simple upgrades alone.
        Assert.True(wasCrafted);

        void Tap(UnitUpgrade upgrade)
        {
            // Counts only active widgets, as hidden ones would shift the positions. It relies on
            // their being found in the order of the upgrade indices.
            var place = SceneObject.FindAll<UnitUpgradeWidget>().Where(it => it.ActiveAndEnabled).ElementAt(upgrade.Index);
            EventRouter.TapAt(place.RectTransform.OnScreen().Center);
            _world.Wait();
        }
    }

    /// <summary>The popup has its button where the places lie.</summary>
    [Fact]
    public void TheSecondOfTwoQuickTapsPutsNothingIn()
    {
        var (menus, player, hero) = BeginWithRichHero();
        foreach (var upgrade in hero.GetUpgrades()) GiveAllFor(upgrade, player);
        _world.Wait();
        // The points are collected into an array before the first tap, so popups that open later
        // cannot change which places are visited.
        foreach (var place in SceneObject.FindAll<UnitUpgradeWidget>().Where(it => it.ActiveAndEnabled).Select(it => it.RectTransform.OnScreen().Center).ToArray())
        {
            EventRouter.TapAt(place);
            // After 0.2 seconds the popup is already open, so the second tap at the same point
            // falls on it. Everything needed is there, and still nothing may be applied.
            _world.Step(0.2f);
            Assert.True(menus.IsPopupOpen);
            EventRouter.TapAt(place);
            _world.Wait();
            Assert.DoesNotContain(hero.GetUpgrades(), it => it.Applied);
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait();
        }
    }

    /// <summary>What it has brought is seen on the hero's page, also when another one is ready.</summary>
    [Fact]
    public void AnUpgradeThatIsPutInLeadsBackToTheHero()
    {
        var (menus, player, hero) = BeginWithRichHero();
        foreach (var upgrade in hero.GetUpgrades()) GiveAllFor(upgrade, player);
        _world.Wait();
        // Picks the leftmost place. Whether it holds a simple or a craftable upgrade is not known
        // here, so the button is chosen by what the popup offers.
        EventRouter.TapAt(SceneObject.FindAll<UnitUpgradeWidget>().Where(it => it.ActiveAndEnabled).MinBy(it => it.RectTransform.OnScreen().X)!.RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.True(menus.IsPopupOpen);
        _world.Tap(Taps.Buttons("UI/ApplyUnitUpgradePopup_Apply").Any() ? "UI/ApplyUnitUpgradePopup_Apply" : "UI/CraftableUpgrades_Button_Apply");
        _world.Wait();
        // Exactly one upgrade is in and no popup is left, though parts for the other places were
        // given too.
        Assert.Equal((1, false), (hero.GetUpgrades().Count(it => it.Applied), menus.IsPopupOpen));
    }

    [Fact]
    public void WhatIsPutInStandsOutForAMoment()
    {
        var (menus, player, hero) = BeginWithRichHero();
        GiveAllFor(hero.GetUpgrades()[1], player);
        _world.Wait();
        menus.viewCommandExecutor.ApplyUnitUpgrade(hero.Id, 1);
        // The highlight is brief, so the size is read a tenth of a second after the upgrade went
        // in.
        _world.Wait(0.1f);
        // Index pairs each active widget with its position. Only position 1, the place just
        // filled, may be larger than normal.
        Assert.Equal([1], SceneObject.FindAll<UnitUpgradeWidget>().Where(it => it.ActiveAndEnabled).Index().Where(it => it.Item.Transform.LocalScale.X > 1).Select(it => it.Index));
    }

    /// <summary>A part that is made itself opens, and when enough of it is there the way leads back.</summary>
    [Fact]
    public void PartsAreMadeOneBelowTheOther()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Parts);
        var (popup, upgrades) = (menus.craftableUpgrades.Get()!, menus.Player.UpgradeProgression);
        // Looks first among the player's own upgrades, then among those the unlocked heroes need.
        // First throws if none of them is craftable.
        var whole = upgrades.GetUpgrades().Concat(menus.Player.UnitProgression.GetUnlockedUnits().SelectMany(hero => hero.GetUpgrades()).Select(it => upgrades.GetUpgrade(it.UpgradeId!)))
            .First(it => it.IsCraftable());
        var part = whole.GetCraftableIngredients()![0];
        // Goes one panel deeper than the one already open, which is why a single Back button
        // appears.
        popup.ShowNext(new(whole.Id, 1));
        _world.Wait();
        Assert.Single(Taps.Buttons("Back"));
        upgrades.AddUpgradeLocally(part.Id, part.Amount);
        foreach (var other in whole.GetCraftableIngredients()!.Skip(1)) upgrades.AddUpgradeLocally(other.Id, other.Amount);
        // All ingredients are there by now. The argument keeps the popup on this panel, so that
        // the tap below makes the whole and only then leads back.
        popup.Refresh(goToParentIfParentIsRefreshable: false);
        var before = whole.GetAmount();
        _world.Tap("UI/CraftableUpgrades_Button_Apply");
        Assert.Equal((before + 1, false), (whole.GetAmount(), popup.IsHidden()));
        // The first panel was the hero's again.
        Assert.Empty(Taps.Buttons("Back"));
    }

    /// <summary>The second tap was meant for the step that has just been taken.</summary>
    [Fact]
    public void TwoQuickTapsGoBackOneStep()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Parts);
        var popup = menus.craftableUpgrades.Get()!;
        var part = menus.Player.UnitProgression.GetUnlockedUnits().First().GetUpgrades()[0].UpgradeId!;
        // Two calls make two steps to go back, also with the same part both times.
        for (var i = 0; i < 2; i++) popup.ShowNext(new(part, 1));
        // Two pairs of taps are made. With two steps at the start, one must be left after the
        // first pair and none after the second.
        foreach (var left in (int[])[1, 0])
        {
            _world.Wait();
            // Located once for each pair, so the second tap hits the same point although the first
            // has already changed the panel.
            var back = Taps.Buttons("Back").Single().RectTransform.OnScreen().Center;
            for (var i = 0; i < 2; i++)
            {
                EventRouter.TapAt(back);
                _world.Step();
            }
            Assert.Equal(left, popup.StepsBack);
        }
    }

    [Fact]
    public void AMissingPartOpensOverWhatItIsFor()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Parts);
        _world.Wait();
        var (whole, part) = (menus.craftableUpgrades.Get()!, menus.applyUpgrade.Get()!);
        // A part that the player lacks altogether and that cannot be made. A craftable one would
        // open another crafting panel, not the popup expected here.
        var tile = SceneObject.FindAll<UpgradeIngredientWidget>().First(it => it.ActiveAndEnabled && menus.Player.UpgradeProgression.GetAmount(it.GetCurrentUpgrade().Id) == 0 && !it.GetCurrentUpgrade().IsCraftable());
        EventRouter.TapAt(tile.RectTransform.OnScreen().Center);
        _world.Wait();
        Assert.Equal((false, false), (whole.IsHidden(), part.IsHidden()));
        part.HandleOnCloseTapped();
        _world.Wait();
        Assert.Equal((false, true), (whole.IsHidden(), part.IsHidden()));
    }

    [Fact]
    public void PartsCanBeThereBeforeTheHeroIsReadyForThem()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.MadeTooEarly);
        _world.Wait();
        Assert.False(menus.craftableUpgrades.Get()!.IsHidden());
    }

    /// <summary>Whoever has asked the guild may still look at what he lacks.</summary>
    [Fact]
    public void AGiftCanBeUsedAtOnce()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Missing);
        _world.Wait();
        var popup = menus.applyUpgrade.Get()!;
        Assert.False(popup.Debug_ApplyIfPossible());
        // Which upgrade the popup is about is not asked, so each one lacking gets a piece. ToArray
        // is needed: run again after the gifts, the query would find none of them, and lacking[0]
        // below would fail.
        var lacking = menus.Player.UnitProgression.GetUnlockedUnits().SelectMany(hero => hero.GetUpgrades()).Select(it => it.UpgradeId!).Distinct().Where(id => menus.Player.UpgradeProgression.GetAmount(id) == 0).ToArray();
        foreach (var id in lacking) menus.Player.UpgradeProgression.AddUpgradeLocally(id, 1);
        // No Refresh is called here. The notice of the gift alone has to bring the open popup up
        // to date.
        menus.notificationView.HandleGuildGiftingDonationReceived(lacking[0], 1, "Ann");
        Assert.True(popup.Debug_ApplyIfPossible());
    }

    [Theory]
    [InlineData(UpgradesPage.Craft, true)]
    [InlineData(UpgradesPage.Parts, false)]
    public void AutomatedPlayPutsInWhatIsReadyAndSeeksWhatIsMissing(string state, bool isReady)
    {
        var menus = new UpgradesPage().Begin(state);
        _world.Wait();
        // True means that something was applied or crafted, false that the missing part was
        // pressed instead.
        Assert.Equal(isReady, menus.craftableUpgrades.Get()!.Debug_DoApplyOrCraftOrPressMissingIngredient());
        _world.Wait();
        // The missing part opens either its own popup or a deeper crafting panel with a Back
        // button. Where all was ready, neither may appear.
        Assert.Equal(!isReady, !menus.applyUpgrade.Get()!.IsHidden() || Taps.Buttons("Back").Any());
    }

    /// <summary>The page of a hero whom neither gold nor experience keeps from rising.</summary>
    private static (MenuSystems Menus, UserProgression Player, IUnitModel Hero) BeginWithRichHero()
    {
        var menus = new HeroDetailsPage().Begin(HeroDetailsPage.New);
        var (player, hero) = (menus.Player, menus.heroDetails.Get()!.GetCurrentUnit());
        // The cap is ignored so that the whole amount arrives. Callers still have to let the world
        // run before they tap.
        player.resourceProgression.AddResourceLocally(ResourceType.gold, 50_000, ignoreResourceCap: true);
        player.UnitProgression.GrantXpLocally(hero.Id, 1_000_000);
        return (menus, player, hero);
    }

    /// <summary>The upgrade itself, or what it is made of.</summary>
    private static void GiveAllFor(UnitUpgrade upgrade, UserProgression player)
    {
        // GetCraftableIngredients gives null for an upgrade that is not made of parts, and then
        // one piece of the upgrade itself is added. The amounts come on top of what the player
        // already has.
        foreach (var part in player.UpgradeProgression.GetCraftableIngredients(upgrade.UpgradeId!) ?? [new(upgrade.UpgradeId!, 1)])
            player.UpgradeProgression.AddUpgradeLocally(part.Id, part.Amount);
    }
}
