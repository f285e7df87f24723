/*
 * Checks that the player is told of a saved game that cannot be read and of a disk that refuses
 * writing, by spoiling the file and then letting each file change throw.
 */
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class SavedStateNoticesTests
{
    [Fact, Trait("Category", "Slow")]
    public void ThePlayerHearsOfADamagedGameAndOfADiskThatTakesNothing()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-saved").FullName;
        var file = Path.Combine(folder, "user_progression_local.json");
        var content = GameContent.Load(Folders.Content);
        _ = new LocalPlayer(content, folder);
        // A lone brace is no complete JSON, so the player opened next from this folder finds a
        // damaged game.
        File.WriteAllText(file, "{");
        using var world = GameWorld.Open();
        LocalPlayer player = new(content, folder);
        KalnApplication.Open(content, player);
        Step(10);
        Assert.False(Globals.Get().menuSystems.genericMessagePopup.Get()!.IsHidden());

        // Developers see what goes wrong in the player's progress, too.
        Errors errors = new();
        Globals.Get().logger.AddErrorListener(errors);
        player.Progression.playerProgression.IsPlayerProfileAssetUnlocked((PlayerProfileAssetType)9, "x");
        Assert.Contains("not configured", Assert.Single(errors.Heard), StringComparison.Ordinal);

        // The hook is static and would reach other tests as well, so the finally block takes it
        // away even if Earn throws.
        KalnCore.AtomicFile.Changing = () => throw new IOException("The disk is read-only.");
        try { Earn(); }
        finally { KalnCore.AtomicFile.Changing = null; }
        Assert.True(IsTold());
        Earn();
        // The hook is gone by now, so the second gain can be written, and the notice has to vanish
        // within the three frames of Earn.
        Assert.False(IsTold());
        Directory.Delete(folder, true);

        void Earn()
        {
            player.Progression.resourceProgression.AddResourceLocally(ResourceType.gold, 1);
            Step(3);
        }

        void Step(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(1 / 30f);
        }

        static bool IsTold() => SceneObject.FindAll<SavedStateNotices>()[0].GetInChildren<TextLabel>().Length > 0;
    }

    private sealed class Errors : KalnCore.KalnLoggerErrorListener
    {
        public readonly List<string> Heard = [];
        public void HandleKalnLoggerError(KalnCore.KalnCrashReportError error) => Heard.Add(error.Message);
    }
}
