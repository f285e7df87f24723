using KalnMeta;

namespace Kaln;

public sealed class ContentCommand : Command
{
    public override string Name => "content";
    public override string Help => "checks the game's content and tells the file and place of each fault";

    public override int Run()
    {
        var start = TimeProvider.System.GetTimestamp();
        var content = GameContent.Load(Folders.Content);
        var time = TimeProvider.System.GetElapsedTime(start);
        foreach (var finding in content.Files.Findings) Console.WriteLine(finding);
        var units = content.Config.units;
        Console.WriteLine($"{units.lineup.Count} heroes, {units.npc.Count} enemies, {units.abilities.Count} abilities, {content.Boards.Count} boards; read in {time.TotalMilliseconds:0} ms");
        return content.Files.Findings.Count == 0 ? 0 : 1;
    }
}
