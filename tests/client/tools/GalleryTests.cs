/*
 * Opens pages of the gallery in simulated worlds and presses and dials what they offer. The slow
 * theories take their page names from Gallery.Pages, work on an instance of their own from New and
 * gather faults in a list, so that one failure reports them together. The tests that tap go
 * through Gallery.Show and the screen instead, with a wait after a tap before the result is read.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class GalleryTests
{
    public static TheoryData<string> Pages => [.. Gallery.Pages.Select(page => page.Name)];

    /// <summary>One of its own: what is dialled stays, and the gallery's would bring it into the next test.</summary>
    /// <param name="on">Toggles to set. What they change is seen when the page opens again.</param>
    internal static GalleryPage New(string page, params string[] on)
    {
        // The listed page only lends its type; nonPublic lets a constructor that is not public be
        // called. An unknown or doubled name throws in Single.
        var it = (GalleryPage)Activator.CreateInstance(Gallery.Pages.Single(known => known.Name == page).GetType(), nonPublic: true)!;
        // A lone empty string counts like no toggles at all, and the page comes back without
        // having been opened.
        if (on is [] or [""]) return it;
        using World world = new(new(540, 960));
        GallerySheet sheet = new(0, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
        it.Open(sheet);
        foreach (var text in on) sheet.Controls.OfType<DebugToggle>().Single(toggle => toggle.Text == text).Set(true);
        return it;
    }

    /// <summary>Also when a server refuses what they ask for.</summary>
    [Theory, MemberData(nameof(Pages)), Trait("Category", "Slow")]
    public void EveryButtonOfAPageWorks(string page)
    {
        var faults = new ButtonFaults(Path.GetDirectoryName(ContentFolder.Of("game"))!).Find(New(page));
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>As it is at first, with the least and with the most of everything.</summary>
    [Theory, MemberData(nameof(Pages)), Trait("Category", "Slow")]
    public void WhateverTestersDialCanBeShown(string page)
    {
        List<string> faults = [];
        // Null leaves the controls as they are, false dials the least and true the most. Each run
        // has its own world and page.
        foreach (var isMost in (bool?[])[null, false, true])
        {
            using World world = new(new(540, 960));
            ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
            // The log handler captures this variable, so it has to be set before a step for an
            // error to be filed under that step.
            var done = "it opens";
            world.Logged += (kind, text, stack) =>
            {
                if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) faults.Add($"{done}: {text}\n{stack}");
            };
            var shown = New(page);
            var sheet = Open(0);
            // Some have them only at the end.
            if (sheet.Controls.Count == 0 && sheet.Count > 1) sheet = Open(sheet.Count - 1);
            // With most, a number goes to Most, a toggle goes on and a choice of four options goes
            // to index 3; with least they go to Least, off and 0.
            if (isMost is { } most)
                foreach (var element in sheet.Controls)
                {
                    done = $"{element.Text} is {(most ? "most" : "least")}";
                    if (element is DebugNumber number) number.Set(most ? number.Most : number.Least);
                    else if (element is DebugToggle toggle) toggle.Set(most);
                    // Without a server some things cannot be shown.
                    else if (element is DebugChoice { Text: not "The server" } choice) choice.Set(most ? choice.Options.Count - 1 : 0);
                }
            foreach (var button in sheet.Controls.OfType<DebugButton>())
            {
                done = $"{button.Text} is pressed, {isMost}";
                // An exception is noted like a logged error, so the buttons after this one are
                // still pressed.
                try
                {
                    button.OnTap();
                }
                catch (Exception e)
                {
                    faults.Add($"{done}: {e}");
                }
                world.Wait(0.5f);
            }

            GallerySheet Open(int index)
            {
                GallerySheet opened = new(index, (RectTransform)new SceneObject("Body", typeof(RectTransform)).Transform);
                shown.Open(opened);
                world.Wait(0.5f);
                return opened;
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Fact]
    public void ControlsAtTheEdgeChangeWhatASheetShows()
    {
        using World world = new(new(540, 960));
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        Gallery.Show("end", 9);
        world.Wait(0.5f);
        // Two stars are seen before all three taps: choosing Won changes nothing until Again is
        // tapped, and then there are none.
        foreach (var name in (string[])["Controls", "Won", "Again"])
        {
            Assert.Equal(2, Stars());
            Tap(world, name);
        }
        Assert.Equal(0, Stars());

        static int Stars() => SceneObject.FindAll<BattleEndScreen>().Single().ShownStars;
    }

    /// <summary>Controls stay while their sheet is made anew, and what they changed before is gone.</summary>
    [Fact]
    public void ControlsChangeTheSheetThatIsThereNow()
    {
        using World world = new(new(540, 960));
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        Gallery.Show("meta_shop_product_widgets_test", 0);
        world.Wait(0.5f);
        foreach (var name in (string[])["Controls", "Others", "New stock"]) Tap(world, name);
        Assert.Contains(SceneObject.FindAll<ShopProductWidget>(), it => it.CurrentProduct is MerchantShopProduct { purchasesLeft: > 0 });
    }

    /// <summary>
    /// Underscores become spaces and a last part "test" falls away, written large or small, but a
    /// name that is nothing else stays.
    /// </summary>
    [Theory, InlineData("battle_waves_hud_test", "battle waves hud"), InlineData("Popup_Test", "Popup"), InlineData("test", "test"), InlineData("homescreen", "homescreen")]
    public void TheListOfPagesReadsInWords(string page, string expected) => Assert.Equal(expected, Gallery.BeautifiedSceneName(page));

    private static void Tap(World world, string control)
    {
        // The first control whose name ends with the text, case included, is tapped at its place;
        // without one First throws.
        EventRouter.TapAt(Reach.Controls().First(it => it.Name.EndsWith(control, StringComparison.Ordinal)).At);
        world.Wait(0.5f);
    }
}
