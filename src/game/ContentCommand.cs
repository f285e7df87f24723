using KalnMeta;

namespace Kaln;

public sealed class ContentCommand : Command
{
    public override string Name => "content";
    public override string Help => "checks the game's content and tells the file and place of each fault";
    [Argument("something else to do", "TASK", "reads", "reach")] public string Task { get; set; } = "";
    [Option("battles that 'reads' plays to learn which values abilities need", "N")] public int Battles { get; set; } = 2000;

    public override int Run()
    {
        if (Task == "reads")
        {
            Console.WriteLine($"the needs of {AbilityReads.Find(Path.Combine(Folders.Content, "game", "abilities", "reads.json"), Battles)} abilities are known");
            return 0;
        }
        if (Task == "reach") return Reach(GameContent.Load(Folders.Content));
        var start = TimeProvider.System.GetTimestamp();
        var content = GameContent.Load(Folders.Content);
        var time = TimeProvider.System.GetElapsedTime(start);
        ContentCheck.Run(content);
        foreach (var finding in content.Files.Findings) Console.WriteLine(finding);
        var units = content.Config.units;
        Console.WriteLine($"{units.lineup.Count} heroes, {units.npc.Count} enemies, {units.abilities.Count} abilities, {content.Boards.Count} boards; read in {time.TotalMilliseconds:0} ms");
        return content.Files.Findings.Count == 0 ? 0 : 1;
    }

    static int Reach(GameContent content)
    {
        var unused = 0;
        Tell("active abilities", ContentReach.FindUnusedActives(content));
        Tell("passive abilities", ContentReach.FindUnusedPassives(content));
        Tell("traits", ContentReach.FindUnusedTraits(content));
        return unused == 0 ? 0 : 1;

        void Tell<T>(string what, List<T> missing)
        {
            unused += missing.Count;
            Console.WriteLine($"{missing.Count} {what} that no unit has{(missing.Count == 0 ? "" : ": ")}{string.Join(' ', missing)}");
        }
    }
}
