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
        using var server = Open(out var way);
        Console.WriteLine($"{way}./play --server {server.Address} plays here, a second player with --player FOLDER; Ctrl+C ends it");
        for (var players = 0; ; Thread.Sleep(_pause))
        {
            server.Update();
            if (server.PlayersInMatches == players) continue;
            players = server.PlayersInMatches;
            Console.WriteLine($"{players} ready for live matches");
        }
    }

    /// <param name="way">What has to stand before the command of a game that joins this server.</param>
    private GameServer Open(out string way)
    {
        way = "";
        var known = BuildSettings.Current.syncPvpIntegrityConstant;
        // Games and server have to share the same key. Each port has its own file, because several servers may run. A restarted server takes the former key, so that open games can go on.
        var file = Path.Combine(Folders.Root, "out", "server", $"build-{Port}.json");
        var constant = known is { Length: > 0 } ? known : BuildSettings.Load(file).syncPvpIntegrityConstant is { Length: > 0 } former ? former : Guid.NewGuid().ToString("N")[..14];
        GameServer server;
        try { server = new(GameContent.Load(Folders.Content), Port, constant, new KalnLogger(), "server"); }
        catch (HttpListenerException e) { throw new CommandException($"--port {Port} can't be used: {e.Message}"); }
        if (constant == known) return server;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, JsonConvert.SerializeObject(new { syncPvpIntegrityConstant = constant }));
        way = $"{BuildSettings.FileVariable}={file} ";
        return server;
    }
}
