using Engine;

namespace KalnClient.Tests;

public sealed class GalleryTests
{
    /// <summary>Also when a server refuses what they ask for.</summary>
    [Fact, Trait("Category", "Slow")]
    public void Every_button_of_every_page_works()
    {
        ButtonFaults buttons = new(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var faults = Gallery.Pages.SelectMany(buttons.Find).ToList();
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }
}
