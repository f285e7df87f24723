using Engine;
using KalnClient;

namespace Kaln;

public sealed class DuelCommand : WindowCommand
{
    public override string Name => "duel";
    public override string Help => "lets you fight a live match, turn by turn against the clock; the computer is your opponent";

    [Option("lets the computer play for you too, one match after the other")] public bool Watch { get; set; }

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        BattleScene.Open(KalnScene.KalnSyncPvp, content, player.Progression);
        LiveMatchServices.Of(Globals.Get()!).IsWatching = Watch;
        world.FrameEnded += player.Update;
        // A battle is left through its menu.
        world.FrameEnded += () => { if (Devices.KeyPressed(Key.Escape) && SceneObject.FindAll<SyncPvpScreen>().Length > 0) world.Quit(); };
    }
}
