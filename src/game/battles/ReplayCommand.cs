using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

public sealed class ReplayCommand : WindowCommand
{
    public override string Name => "replay";
    public override string Help => "shows a recorded battle";
    [Argument("the recording; without it, the battle that was played last", "FILE")] public string File { get; set; } = "";
    [Option("a developer's controls: go on by a step, to a step, or to where the battle takes another course")] public bool Steps { get; set; }

    Replay? replay;

    public override int Run()
    {
        ReplayFile? recorded;
        try
        {
            recorded = File != "" ? new(File, System.IO.File.ReadAllText(File), default) : ReplayFiles.LoadLastReplays() is [.., var last] ? last : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new CommandException(e.Message);
        }
        if (recorded is not { } file) throw new CommandException("no battle has been recorded yet");
        var read = ReplaySerializer.DeserializeReplay(file.Recording);
        if (read.Replay is null) throw new CommandException($"{file.Name} is no recording of a battle: {read.Error?.Split('\n')[0]}");
        if (read.Replay.BattleConfiguration?.Board is null) throw new CommandException($"{file.Name} lacks the battle's board");
        replay = read.Replay;
        if (!CanBegin(replay)) throw new CommandException($"{file.Name} is damaged: its battle cannot begin");
        return base.Run();
    }

    /// <summary>Anybody may have written the file.</summary>
    static bool CanBegin(Replay replay)
    {
        try
        {
            new ReplayRunner(new NullLogger(), replay, timeSource: null).InitializeBattle();
            return replay.BattleConfiguration!.Player.FindPlayerConfigByTeam(TeamId.Team1_Default) != null;
        }
        catch (Exception) { return false; }
    }

    protected override void Open(World world)
    {
        BattleScene.Open(replay!, Steps);
        Globals.Get().LeaveBattle = _ => world.Quit();
        world.FrameEnded += () => { if (Devices.KeyPressed(Key.Escape)) world.Quit(); };
    }
}
