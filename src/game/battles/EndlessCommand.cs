/*
 * Opens the battle scene for endless battles with a local player's progression. If a mode was
 * given, a handler at the end of each frame waits until exactly one container exists and is ready,
 * then begins that mode.
 */
using Engine;
using KalnClient;

namespace Kaln;

public sealed class EndlessCommand : WindowCommand
{
    public override string Name => "endless";
    public override string Help => "lets the computer play one battle after another between units that you choose, and keeps those in which something went wrong";

    [Option("begins at once with battles of this mode; TESTS with those written down in content/testing, or the name of one of them", "MODE")] public string? Mode { get; set; }

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        BattleScene.Open(KalnScene.KalnEndlessBattles, content, new LocalPlayer(content, null).Progression);
        world.FrameEnded += Begin;
        QuitOnEscape(world, () => SceneObject.FindAll<AutoBattlesContainer>().Length > 0);
    }

    /// <summary>Begins the battles once the list of modes is there.</summary>
    private void Begin()
    {
        if (Mode == null || SceneObject.FindAll<AutoBattlesContainer>() is not [{ IsReady: true } choice]) return;
        choice.Begin(Mode);
        // The handler stays subscribed, so clearing Mode keeps later frames from beginning the
        // battles again.
        Mode = null;
    }
}
