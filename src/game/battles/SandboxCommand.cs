/*
 * Opens the sandbox scene with the progression of a player read from a copy of the local save, or
 * from no folder if there is no save or Hidden is set. The copy is made first, in a folder that
 * this process has locked, so windows that are open together do not share one.
 */
using Engine;
using KalnClient;
using KalnCore;

namespace Kaln;

public sealed class SandboxCommand : WindowCommand
{
    public override string Name => "sandbox";
    public override string Help => "lets you put a battle together: who fights, where, by which rules, and who of the two players is the computer";

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        BattleScene.Open(KalnScene.KalnSandbox, content, new LocalPlayer(content, Hidden ? null : CopySavedPlayer()).Progression);
        QuitOnEscape(world, () => SceneObject.FindAll<SandboxContainer>().Length > 0);
    }

    /// <summary>Copies the player of this machine, so that his heroes can be used here and nothing of his is lost.</summary>
    private static string? CopySavedPlayer()
    {
        var saved = Path.Combine(PathHelper.GetPersistentDataPath(), "user_progression_local.json");
        if (!File.Exists(saved)) return null;
        var folder = TakeFolder();
        // The folder may still hold the copy of an earlier run, which has to give way.
        File.Copy(saved, Path.Combine(folder, Path.GetFileName(saved)), overwrite: true);
        return folder;
    }

    /// <summary>Each open window needs a folder of its own.</summary>
    private static string TakeFolder()
    {
        // Tries sandbox, sandbox2, sandbox3 and so on until one can be locked.
        for (var number = 1; ; number++)
        {
            var folder = Directory.CreateDirectory(Path.Combine(PathHelper.GetCacheDataPath(), number == 1 ? "sandbox" : $"sandbox{number}")).FullName;
            try
            {
                FolderLock.Take(folder);
                return folder;
            }
            catch (FolderInUseException) { }
        }
    }
}
