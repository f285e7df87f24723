/*
 * Opens the first state of each gallery page in one world, lets it run three steps and gathers
 * what is logged, so that one run tells the faults of all pages.
 */
using Engine;

namespace KalnClient.Tests;

public class ViewsTests
{
    [Fact, Trait("Category", "Slow")]
    public void EveryPageOfTheGalleryOpens()
    {
        using var world = new World(new(540, 960));
        // Views are silent where nobody wants to hear them, and complain of every word where there are none.
        KalnViewLogger.SetLogger(new KalnLogger());
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var shown = "";
        List<string> errors = [];
        // The handler reads the variable when something is logged, so each error carries the name
        // of the page shown then.
        world.Logged += (kind, text, stack) => { if (kind is not LogKind.Log && !text.EndsWith(" is not there yet", StringComparison.Ordinal)) errors.Add($"{shown}: {text} {stack}"); };
        foreach (var page in Gallery.Pages)
        {
            shown = page.Name;
            Gallery.Show(page.Name, 0);
            for (var i = 0; i < 3; i++) world.Step();
            Assert.True(Scenes.Active.Roots.Count > 1, page.Name);
            EngineObject.DestroyNow(SceneObject.Find("Gallery"));
        }
        Assert.True(errors.Count == 0, string.Join("\n", errors.Distinct()));
    }
}
