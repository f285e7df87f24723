/*
 * Checks how popups behave when their surroundings or their content change while they are open.
 * One test measures panels before and after the window changes shape, in two separate worlds that
 * go opposite ways, and compares the results crosswise. The other shows a longer message in a
 * popup that is already open, then compares the place of its close button and taps outside the
 * panel.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>The window can change its shape while a popup is open.</summary>
public class PopupShapeTests
{
    private static readonly Vector2 _upright = new(540, 960), _wide = new(1280, 720);

    [Theory]
    [InlineData(typeof(BattleStartPage), BattleStartPage.Raidable), InlineData(typeof(UpgradesPage), UpgradesPage.Tree), InlineData(typeof(ItemsPage), ItemsPage.Burn), InlineData(typeof(PortalPage), PortalPage.Chances)]
    [InlineData(typeof(ShopScreenPage), ShopScreenPage.NewOffer)]
    public void AnOpenPanelBecomesWhatItWouldBeIfItOpenedThen(Type type, string state)
    {
        var (upright, wide) = (Open(_upright, _wide), Open(_wide, _upright));
        // Crosswise: a panel opened at 540x960 must match the one that was turned to that shape
        // later, and likewise for 1280x720.
        Assert.Equal((upright.Before, wide.Before), (wide.After, upright.After));

        (string Before, string After) Open(Vector2 before, Vector2 after)
        {
            using World world = new(before);
            ((MenuPage)Activator.CreateInstance(type)!).Begin(state);
            world.Wait();
            var first = Panel();
            Display.Size = after;
            world.Wait(0.2f);
            return (first, Panel());
        }

        static string Panel()
        {
            // Single throws unless exactly one panel is open, so each state in the data has to
            // show just one.
            var popup = SceneObject.FindAll<PanelPopup>().Single(it => !it.IsHidden());
            var place = popup.CloseButton.RectTransform.Parent!.Get<RectTransform>()!.OnScreen();
            // Rounding to whole units keeps tiny layout differences from failing the comparison:
            // 10.4 and 9.8 both read 10.
            return $"{place.X:0},{place.Y:0} {place.Width:0}x{place.Height:0}";
        }
    }

    /// <summary>Whoever is done is on the way to it already.</summary>
    [Fact]
    public void TheWayOutStaysWhereItIsWhileAPanelGrowsAndATapBesideItLeadsOutAsWell()
    {
        using World world = new(_wide);
        var popup = new QuestsPage().Begin(QuestsPage.New).messagePopup.Get()!;
        var isRefused = false;
        popup.Show("Short");
        world.Wait(1);
        var before = popup.CloseButton.RectTransform.OnScreen().Center;
        popup.Show(string.Join('\n', Enumerable.Repeat("Long", 5)), cancelCallback: () => isRefused = true);
        world.Wait(1);
        Assert.InRange(Vector2.Distance(before, popup.CloseButton.RectTransform.OnScreen().Center), 0, 1);
        // This point lies near the corner of the window, beside the panel. The tap has to close
        // the popup and run the cancel callback too, though no cancel button was asked for.
        EventRouter.TapAt(new(5, 5));
        world.Wait();
        Assert.Equal((true, true), (popup.IsHidden(), isRefused));
    }
}
