/*
 * Checks which closed scenes a player can leave. Three ways of closing the game, maintenance, a
 * full disk while saving and a full disk while downloading, must each lead back to the home tab
 * after a tap on their button. A forced update must stay, even when the game's main scene is asked
 * for. The local functions FillDisk and BringWhatHasNoRoom bring about the two full disks, and the
 * errors gathered on the way are examined at the end.
 */
using Engine;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public class ClosedScenesTests
{
    [Fact, Trait("Category", "Slow")]
    public void MaintenanceAndAFullDiskEndWithATapAndAForcedUpdateDoesNot()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var content = GameContent.Load(Folders.Content);
        // The player needs a real folder here, because FillDisk plants its link among his files.
        var folder = Directory.CreateTempSubdirectory("kaln-full").FullName;
        LocalPlayer player = new(content, folder);
        MadeUpPlayer.WinBattles(player, 2);
        KalnApplication.Open(content, player);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        // The rounds share one world and one player, so each must end at the home tab for the next
        // to start from there.
        foreach (var (close, button) in (ReadOnlySpan<(Action, string)>)[(Loader.LoadMaintenance, "UI/GameIsOpen_TryAgain"), (FillDisk, "UI/GameIsOpen_TryAgain"), (BringWhatHasNoRoom, "UI/PauseMenu_Continue")])
        {
            close();
            NewPlayerTests.Tap(world, button);
            Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        }

        Loader.LoadForceClientUpdate(ForceUpdateReason.Global, "2.4");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        // Asking for the main scene must change nothing now: the quit button is still there and
        // the active scene is still the one for the update.
        Loader.LoadMeta();
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        Assert.Equal(nameof(KalnScene.ForceClientUpdate), Scenes.Active.Name);
        // That the disk was full is told to the makers, too.
        Assert.All(errors, error => Assert.Contains("No space left", error));
        Directory.Delete(folder, true);

        // On Linux a write to /dev/full fails with "no space left", so the real way through saving
        // is taken. Elsewhere the scene is loaded directly.
        void FillDisk()
        {
            if (!OperatingSystem.IsLinux())
            {
                Loader.LoadDiskFull();
                return;
            }
            // The link stands where the temporary file of the player's progress is written. The
            // name must match that file exactly, or saving would succeed and no scene would open.
            var file = Path.Combine(folder, "user_progression_local.json" + AtomicFile.TemporaryEnding);
            File.CreateSymbolicLink(file, "/dev/full");
            player.Keep();
            var button = NewPlayerTests.Await(world, "UI/GameIsOpen_TryAgain")!;
            // The failed write has taken the link away.
            File.CreateSymbolicLink(file, "/dev/full");
            // The second link makes the new attempt fail too, and the title must then stand on the
            // screen twice. This failure removes the link again, so the tap in the outer loop
            // finds room and gets home.
            EventRouter.TapAt(button.RectTransform.OnScreen().Center);
            world.Step(1 / 30f);
            var texts = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled).Select(it => it.Text).ToList();
            Assert.True(texts.Count(text => text == "Disk Full Title") == 2, string.Join(" | ", texts));
        }

        void BringWhatHasNoRoom()
        {
            var built = ContentBuild.Prepare(Folders.Content);
            var manifest = ContentManifest.Read(built);
            // The package is a single blank. Its hash goes into the manifest and also names the
            // file on the host, so the two must come from the same text.
            var hash = GameConfigFileValidator.GetVersion(" ");
            manifest.packages[ContentBuild.Tiles] = new(hash, 1);
            // Calculated after the manifest has been changed, because the version comes from its
            // text. The same text is written to the host under this version.
            var version = GameConfigFileValidator.GetVersion($"{manifest}");
            var host = Directory.CreateDirectory(Path.Combine(folder, "host", "bundles")).FullName;
            File.WriteAllText(Path.Combine(host, $"manifest_{version}.json"), $"{manifest}");
            File.WriteAllText(Path.Combine(host, $"{hash}.json"), " ");
            // A chance of 1 makes the disk full without luck playing a part. The root is the
            // parent of the bundles folder.
            MockFileWebRequester requester = new(Path.GetDirectoryName(host)!, diskFullChance: 1);
            QueuedFileDownloader downloader = new(requester);
            ContentPackages packages = new(built, folder, requester, downloader);
            packages.BackgroundDownloadsAllowed = false;
            packages.Apply(new() { toManifestVersion = version }, isStart: false, null);
            packages.DownloadAllPendingAssetBundlesInForeground((_, _) => { }, _ => { });
            downloader.Update();
            // A full disk must not count as a failure of the packages. The outer loop expects a
            // button to continue instead.
            Assert.False(packages.TakeFailure());
        }
    }
}
