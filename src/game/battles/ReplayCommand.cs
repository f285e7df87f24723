/*
 * Shows a recording from a file, or the page of kept ones if no file is named. Run reads and
 * checks the file before it calls the base, so a bad one ends in a CommandException first. Open
 * then goes by whether _replay is set.
 */
using Engine;
using KalnBattle;
using KalnClient;

namespace Kaln;

public sealed class ReplayCommand : WindowCommand
{
    public override string Name => "replay";
    public override string Help => "shows a recorded battle, or lets you choose one";
    [Argument("the recording; without it, a page opens that lists those kept on this device", "FILE")] public string File { get; set; } = "";
    [Option("watch as a player does, steps with a developer's controls, end to reach the end without taps, trailer to go on by taps alone", "MODE")] public ReplayStart Mode { get; set; }

    /// <summary>
    /// Counted in characters, not bytes: 33,554,432 of them.
    /// </summary>
    private const int LongestFile = 32 << 20;

    private Replay? _replay;

    public override int Run()
    {
        if (File != "") _replay = Read();
        return base.Run();
    }

    private Replay Read()
    {
        string text;
        try
        {
            using StreamReader reader = new(File);
            // The one extra character reveals a file that is too long without reading it to its
            // end: if the buffer is filled, the limit is exceeded.
            var buffer = new char[LongestFile + 1];
            var length = reader.ReadBlock(buffer);
            text = length <= LongestFile ? new(buffer, 0, length) : throw new CommandException($"{File} is no recording of a battle");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { throw new CommandException(e.Message); }
        // Text that yields no replay and a replay that cannot begin are told apart, so each gets
        // its own message.
        var read = ReplaySerializer.DeserializeReplay(new ReplayFile(File, text, default).Recording);
        if (read.Replay is null) throw new CommandException($"{File} is no recording of a battle");
        return ReplayScene.CanBegin(read.Replay) ? read.Replay : throw new CommandException($"{File} is damaged: its battle cannot begin");
    }

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        var player = new LocalPlayer(content, null).Progression;
        if (_replay is null)
        {
            BattleScene.Open(KalnScene.KalnReplays, content, player);
            // The condition holds only while a SandboxReplaysScreen exists, so it no longer does
            // once none is left.
            QuitOnEscape(world, () => SceneObject.FindAll<SandboxReplaysScreen>().Length > 0);
            return;
        }
        ReplayScene.Open(_replay, Mode, content, player);
        // With a single recording there is no list to return to, so leaving the battle quits.
        Globals.Get().LeaveBattle = _ => world.Quit();
        QuitOnEscape(world);
    }
}
