using Engine;

namespace KalnClient.Tests;

public sealed class GalleryTests
{
    public static TheoryData<string> Pages => [.. Gallery.Pages.Select(page => page.Name)];

    /// <summary>Also when a server refuses what they ask for.</summary>
    [Theory, MemberData(nameof(Pages)), Trait("Category", "Slow")]
    public void EveryButtonOfAPageWorks(string page)
    {
        var faults = new ButtonFaults(Path.GetDirectoryName(ContentFolder.Of("game"))!).Find(Gallery.Pages.Single(it => it.Name == page));
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Fact]
    public void ControlsAtTheEdgeChangeWhatASheetShows()
    {
        using World world = new(new(540, 960));
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        Gallery.Show("end", 9);
        Wait();
        foreach (var name in (string[])["Controls", "Won", "Again"])
        {
            Assert.Equal(2, Stars());
            EventRouter.TapAt(Reach.Controls().First(it => it.Name.EndsWith(name, StringComparison.Ordinal)).At);
            Wait();
        }
        Assert.Equal(0, Stars());

        void Wait() => world.Wait(0.5f);
        static int Stars() => SceneObject.FindAll<BattleEndScreen>().Single().ShownStars;
    }
}
