using System.Net;
using KalnClient;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln;

public sealed class ServerCommand : Command
{
    public override string Name => "server";
    public override string Help => "lets games on this machine play over a server, and fight live matches against each other";
    [Option("where it listens", "N", Max = 65535)] public int Port { get; set; } = 8080;

    private static readonly TimeSpan _pause = TimeSpan.FromMilliseconds(5);

    public override int Run()
    {
        var content = GameContent.Load(Folders.Content);
        using var server = Open(content);
        Console.WriteLine($"./play --server {server.Address} plays here, a second player with --player FOLDER; Ctrl+C ends it");
        Console.WriteLine(TellMatches(content, DateTime.UtcNow));
        for (var players = 0; ; Thread.Sleep(_pause))
        {
            server.Update();
            if (server.PlayersInMatches == players) continue;
            players = server.PlayersInMatches;
            Console.WriteLine($"{players} ready for live matches");
        }
    }

    /// <summary>Live matches belong to events, so they are open only on some days.</summary>
    internal static string TellMatches(GameContent content, DateTime now)
    {
        var needed = $"players need power level {content.Config.globalValues.synchronousPvpUnlockRequirements.GetValueOrDefault("PowerLevel")}";
        return LiveEventDates.FindNext(content.Server, LiveEventModuleType.SyncPvpEvent, now) is not { } next ? "there are no live matches in the calendar"
            : next.Start > now ? $"the next live matches begin on {next.Start:d MMMM}; {needed}" : $"live matches are open until {next.End:d MMMM}; {needed}";
    }

    /// <summary>Games and server have to share the same key. Each port has its own file, because several servers may run.</summary>
    private static string FileOf(int port) => Path.Combine(Folders.Root, "out", "server", $"build-{port}.json");

    /// <summary>Takes the key of a server on this machine, unless the build has one.</summary>
    internal static void TakeKeyOf(EnvironmentData environment)
    {
        if (BuildSettings.Current.syncPvpIntegrityConstant is { Length: > 0 } || !Uri.TryCreate(environment.EnvironmentUrlPart, UriKind.Absolute, out var address) || !address.IsLoopback) return;
        BuildSettings.Current.syncPvpIntegrityConstant = BuildSettings.Load(FileOf(address.Port)).syncPvpIntegrityConstant;
    }

    private GameServer Open(GameContent content)
    {
        var known = BuildSettings.Current.syncPvpIntegrityConstant;
        // A restarted server takes the former key, so that open games can go on.
        var file = FileOf(Port);
        var constant = known is { Length: > 0 } ? known : BuildSettings.Load(file).syncPvpIntegrityConstant is { Length: > 0 } former ? former : Guid.NewGuid().ToString("N")[..14];
        GameServer server;
        try { server = new(content, Port, constant, new KalnLogger(), "server"); }
        catch (HttpListenerException e) { throw new CommandException($"--port {Port} can't be used: {e.Message}"); }
        if (constant == known) return server;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, JsonConvert.SerializeObject(new { syncPvpIntegrityConstant = constant }));
        return server;
    }
}
