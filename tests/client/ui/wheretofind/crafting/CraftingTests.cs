/*
 * Plays through the crafting popups in a simulated 540 by 960 world, both for ability tokens and
 * for upgrades that are made of other upgrades. The token tests go through Begin, which opens
 * WhereToFindPage in a named state and returns the menus with the tokens that the first unlocked
 * hero's ability asks for; the upgrade tests open UpgradesPage themselves. The tests then tap or
 * call commands, let the world wait so that popups can settle, and check the player's amounts or
 * what is on screen.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class CraftingTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData("UI/CraftableUpgrades_Button_Craft", 1)]
    [InlineData("UI/CraftResourcesPopup_CraftAll", 2)]
    public void TokensAreMadeOfOthersOneByOneOrAllAtOnce(string button, int made)
    {
        var (menus, tokens) = Begin(WhereToFindPage.Craft);
        _world.Tap(button);
        // The total equals the number made only because the player starts this state without such
        // tokens: 1 after the single button, 2 after the one for all.
        Assert.Equal(made, menus.Player.resourceProgression.GetResourceAmount(tokens.Category, tokens.Id!));
        // One group of particles under the popup is expected in both cases, so two tokens made at
        // once do not send out two.
        Assert.Single(SceneObject.FindAll<AttractedParticles>(), it => it.GetInParents<CraftResourcesPopup>(true) != null);
        // Then there is enough, and nobody is offered more than one at a time.
        Assert.Empty(Taps.Buttons("UI/CraftResourcesPopup_CraftAll"));
    }

    [Fact]
    public void WhoeverSeeksAPartComesBackToWhatItIsFor()
    {
        var (menus, tokens) = Begin(WhereToFindPage.NoParts);
        _world.Tap("UI/CraftableUpgrades_Button_Craft");
        // The tap went through without parts and made nothing, so what follows starts from an
        // unchanged amount.
        Assert.Equal(0, menus.Player.resourceProgression.GetResourceAmount(tokens.Category, tokens.Id!));
        // Single also checks that just one tree of parts is on screen; the first widget in it is a
        // part of the tokens.
        var part = SceneObject.FindAll<PartsTree>().Single(it => it.ActiveAndEnabled).GetInChildren<ResourceWidget>()[0];
        part.OnClick();
        _world.Wait();
        Assert.True(menus.craftResources.Get()!.IsHidden());
        // A part can be made in turn.
        _world.Tap("UI/WhereToFind_Go");
        Assert.False(menus.craftResources.Get()!.IsHidden());
        ((BackButtonManager)menus.BackButtonManager!).HandleOnBackButtonDown();
        // Two steps led forward, to the places of the part and then to its own crafting, so two
        // presses lead back. Each gets its wait before the next.
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager!).HandleOnBackButtonDown();
        _world.Wait();
        Assert.Contains(SceneObject.FindAll<ResourceWidget>(), it => it.ActiveAndEnabled && it.GetInParents<CraftResourcesPopup>() != null);
    }

    /// <summary>Without parts another place is the way that shines.</summary>
    [Theory, InlineData(WhereToFindPage.Craft, 0), InlineData(WhereToFindPage.NoParts, 1)]
    public void CraftingIsRecommendedToWhoeverHasTheParts(string state, int best)
    {
        var (menus, tokens) = Begin(state);
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(tokens.Category, tokens.Id!);
        _world.Wait();
        var rows = menus.whereToFindResource.Get()!.GetInChildren<WhereToFindLocationWidget>();
        // The indices of all golden rows are compared with a list of one, so a second golden row
        // fails as much as a wrong one. With parts it is row 0, without them row 1.
        Assert.Equal([best], rows.Index().Where(it => it.Item.HasStyle("line.gold")).Select(it => it.Index));
    }

    /// <summary>To another hero who needs it, or to another place that gives it.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WhoeverGoesElsewhereLeavesWhatItWasFor(bool isToHero)
    {
        var (menus, tokens) = Begin(WhereToFindPage.NoParts);
        // What Begin opened is closed first, so that the ability popup lies under the crafting
        // popup and the origin given below matches how the player got there.
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        var hero = menus.Player.UnitProgression.GetUnlockedUnits()[0];
        menus.viewCommandExecutor.ShowAbilityPopup(hero, hero.GetPrimaryAbility());
        menus.viewCommandExecutor.ShowCraftResourcesPopup(tokens.Category, tokens.Id!, ShowWhereToFindPopupCommand.WhereToFindOrigin.ForAbility(hero, true));
        _world.Wait();
        if (isToHero) EventRouter.TapAt(menus.craftResources.Get()!.GetInChildren<WrappedHeroWidget>()[0].RectTransform.OnScreen().Center);
        else
        {
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait();
            // Battles and the forge come up over what they are for, and closed places lead nowhere.
            var place = Taps.Buttons("UI/WhereToFind_Go").Select(it => it.GetInParents<WhereToFindLocationWidget>()!)
                .First(it => it.GetInChildren<TextLabel>().Any(text => text.Text.StartsWith("Loot Location Quests")));
            // The handler is called with the row's own object, so the row need not be within reach
            // of a tap.
            place.OnGoButtonPressed(place.SceneObject);
        }
        _world.Wait();
        Assert.NotEqual(ScreenType.Home, menus.navigation.GetCurrentScreen());
        // This covers the ability popup underneath too: leaving for another screen has to close
        // the whole stack, not just the popup on top.
        Assert.False(menus.IsPopupOpen);
    }

    [Fact]
    public void DevelopersNeedNoParts()
    {
        var (menus, tokens) = Begin(WhereToFindPage.NoParts);
        Assert.Empty(Taps.Buttons("Cheat parts"));
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        // The popup is shown again after the settings have changed, since the one opened by Begin
        // was built without the cheat buttons.
        menus.viewCommandExecutor.ShowCraftResourcesPopup(tokens.Category, tokens.Id!, ShowWhereToFindPopupCommand.WhereToFindOrigin.Empty());
        _world.Wait();
        var part = menus.Player.resourceProgression.GetCraftIngredients(new(tokens.Category, tokens.Id!, 1))[0].ResourceAmount;
        var before = menus.Player.resourceProgression.GetResourceAmount(part.Category, part.Id!);
        // The second number is the distance from the amount at the start, not from the last step:
        // two up and two down give 1, 2, 1, 0.
        foreach (var (button, more) in new[] { ("+1", 1), ("+1", 2), ("-1", 1), ("-1", 0) })
        {
            _world.Tap(button);
            Assert.Equal(before + more, menus.Player.resourceProgression.GetResourceAmount(part.Category, part.Id!));
        }
        _world.Tap("Cheat parts");
        _world.Tap("UI/CraftableUpgrades_Button_Craft");
        Assert.Equal(1, menus.Player.resourceProgression.GetResourceAmount(tokens.Category, tokens.Id!));
    }

    /// <summary>
    /// In the state Tree the part's own part is not used up (1 left, 0 made), so the upgrade stays
    /// unmade too. In the state All it is used up (0 left, 1 made), and the last press turns the
    /// part into the upgrade, which leaves (1, 0).
    /// </summary>
    [Theory]
    [InlineData(UpgradesPage.Tree, 1, 0)]
    [InlineData(UpgradesPage.All, 0, 1)]
    public void AnUpgradeIsMadeOnceItsPartsAre(string state, int left, int made)
    {
        var menus = new UpgradesPage().Begin(state);
        var upgrades = menus.Player.UpgradeProgression;
        _world.Wait();
        // In both states the first press makes nothing, because upgHpR009C is still missing.
        Press();
        Assert.Equal((0, 0), (upgrades.GetAmount("upgHpR011C"), upgrades.GetAmount("upgHpR009C")));
        // The part that is made itself has a panel of its own, which leads back when there is enough of it.
        menus.craftableUpgrades.Get()!.ShowNext(new("upgHpR009C", 1));
        _world.Wait();
        Press();
        Assert.Equal((left, made), (upgrades.GetAmount("upgHpR009"), upgrades.GetAmount("upgHpR009C")));
        Press();
        Assert.Equal((made, 0), (upgrades.GetAmount("upgHpR011C"), upgrades.GetAmount("upgHpR009C")));

        void Press()
        {
            // Single needs exactly one active CostButton, so a panel left open behind another
            // would fail here.
            EventRouter.TapAt(SceneObject.FindAll<CostButton>().Single(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center);
            _world.Wait();
        }
    }

    [Fact]
    public void DevelopersNeedNoPartsOfAnUpgrade()
    {
        var menus = new UpgradesPage().Begin(UpgradesPage.Tree);
        Assert.Empty(Taps.Buttons("Cheat parts"));
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        // The open panel has to be built again to take in the new settings, and the argument keeps
        // it from going to its parent instead.
        menus.craftableUpgrades.Get()!.Refresh(goToParentIfParentIsRefreshable: false);
        _world.Wait();
        _world.Tap("Cheat parts");
        Assert.Empty(Taps.Buttons("Cheat parts"));
        // Taking one away and giving it back leaves enough parts for the press below.
        _world.Tap("-1");
        _world.Tap("+1");
        EventRouter.TapAt(SceneObject.FindAll<CostButton>().Single(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center);
        Assert.Equal(1, menus.Player.UpgradeProgression.GetAmount("upgHpR011C"));
    }

    private (MenuSystems Menus, ResourceAmount Tokens) Begin(string state)
    {
        var menus = new WhereToFindPage().Begin(state);
        _world.Wait();
        // The cost can hold several resources; the first one whose category is an ability token is
        // taken. Its amount is what the upgrade costs, not what the player owns.
        return (menus, menus.Player.UnitProgression.GetUnlockedUnits()[0].AbilityUpgradeCosts(true).Resources.Find(it => it.Category.IsAbilityToken()));
    }
}
