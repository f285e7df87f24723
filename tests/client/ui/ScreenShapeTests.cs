/*
 * Checks every menu page of the gallery in each of its states at three window sizes, gathering the
 * faults so that one failure lists them all.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>Nobody looks at each page in each window after every change.</summary>
[Trait("Category", "Slow")]
public sealed class ScreenShapeTests
{
    public static TheoryData<string> Pages => [.. Gallery.Pages.OfType<MenuPage>().Select(page => page.Name)];

    [Theory, MemberData(nameof(Pages))]
    public void Texts_and_buttons_keep_to_their_places(string name)
    {
        // Single throws if two menu pages share a name, so names must stay unique.
        var page = Gallery.Pages.OfType<MenuPage>().Single(it => it.Name == name);
        List<string> faults = [];
        foreach (var state in page.StateNames)
        {
            using World world = new(new(540, 960));
            ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
            page.Begin(state);
            world.Wait(2);
            // The sizes share one world per state, so 1280x720 is reached by resizing from
            // 540x960, not by a fresh start.
            foreach (var size in (ReadOnlySpan<Vector2>)[new(540, 960), new(1280, 720), new(1920, 400)])
            {
                Display.Size = size;
                world.Wait(0.5f);
                faults.AddRange(ScreenFaults.Find().Select(fault => $"{state}, {size.X}x{size.Y}: {fault}"));
            }
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }
}
