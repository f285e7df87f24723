using Engine;
using KalnClient;

namespace Kaln;

public sealed class SandboxCommand : WindowCommand
{
    public override string Name => "sandbox";
    public override string Help => "lets you put a battle together: who fights, where, by which rules, and who of the two players is the computer";

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        BattleScene.Open(KalnScene.KalnSandbox, content, new LocalPlayer(content, null).Progression);
        // A battle is left through its menu.
        world.FrameEnded += () => { if (Devices.KeyPressed(Key.Escape) && SceneObject.FindAll<SandboxContainer>().Length > 0) world.Quit(); };
    }
}
