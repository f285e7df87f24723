/*
 * Opens the download page in a simulated window, answers it by tap or arrow key, lets time pass,
 * and checks by a counter and the page's hidden state whether the game went on. A second test
 * begins in the restart state, where waiting must lead nowhere.
 */
using Engine;

namespace KalnClient.Tests;

public class DownloadScreenTests
{
    [Theory]
    // Asked first; goes on by itself ten seconds after the end.
    [InlineData(true, false, "UI/DownloadScreen_Button_Download", 12, true)]
    // Whoever still reads is not disturbed.
    [InlineData(false, true, null, 12, false)]
    public void WaitsForTheAnswerAndThenForTheReader(bool isOnCarrierNetwork, bool reads, string? tap, float seconds, bool goesOn)
    {
        using World world = new(new(540, 960));
        var menus = new DownloadPage().Begin(DownloadPage.Done);
        menus.download.Hide();
        var finished = 0;
        List<string> told = [];
        menus.Tracking = TrackingTests.Recorder.Make("", told);
        DownloadPage.Show(menus, new(1) { IsOnCarrierNetwork = isOnCarrierNetwork }, () => finished++);
        Assert.Contains($"GuiInteraction({(int)GuiId.DownloadScreen},125,1)", told);
        world.Wait();
        if (tap != null) world.Tap(tap);
        if (reads) menus.download.Get()!.RightArrowPressed();
        world.Wait(seconds);
        // Count and visibility are checked together: after twelve seconds the untouched page has
        // called back once and is hidden, while the one being read has done neither. Its Continue
        // button must then call back exactly once.
        Assert.Equal((goesOn ? 1 : 0, goesOn), (finished, menus.download.Get()!.IsHidden()));
        if (goesOn) return;
        world.Tap("UI/DownloadScreen_Button_Continue");
        Assert.Equal(1, finished);
    }

    /// <summary>What is in use stays as it was until then.</summary>
    [Fact]
    public void WhereTheGameHasToBeginAnewNothingGoesOn()
    {
        using World world = new(new(540, 960));
        var menus = new DownloadPage().Begin(DownloadPage.Restart);
        world.Wait(12);
        Assert.False(menus.download.Get()!.IsHidden());
        // Buttons whose names don't begin with "UI/" are left out of the comparison.
        Assert.Equal(["UI/QuitGamePopup_QuitButton"], menus.download.Get()!.GetInChildren<Button>().Select(button => button.SceneObject.Name).Where(name => name.StartsWith("UI/", StringComparison.Ordinal)));
    }
}
