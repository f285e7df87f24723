/*
 * Lists the looks of the game's content as lines of "name: look", and prints, writes or compares
 * them. Run makes the list within a World; Split takes lines apart in the same way for the new
 * list and for the earlier one that Read loads.
 */
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln;

public sealed class LooksCommand : Command
{
    public override string Name => "looks";
    public override string Help => "lists what abilities, effects and units look like, to compare before and after a change";
    [Option("writes the list there", "FILE")] public string? Write { get; set; }
    [Option("tells only what differs from an earlier list", "FILE")] public string? Compare { get; set; }

    public override int Run()
    {
        // Read before anything is written, so --write and --compare may name the same file.
        var before = Compare is null ? null : Read(Compare);
        using var world = new World(new(540, 960));
        Art.ArtFamilies.Define();
        var lines = LookList.Find(new ContentBattleSource().Content);
        if (Write is not null) File.WriteAllLines(Write, lines);
        if (before is null)
        {
            if (Write is null) lines.ForEach(Console.WriteLine);
            return 0;
        }
        var differ = 0;
        foreach (var (name, look) in lines.Select(Split))
        {
            // Remove also takes out names whose look has changed, so that what is left in before
            // at the end is only what is gone.
            if (before.Remove(name, out var earlier) && earlier == look) continue;
            differ++;
            Console.WriteLine($"{name}\n  was {earlier ?? "not there"}\n  is  {look}");
        }
        foreach (var name in before.Keys) Console.WriteLine($"{name} is gone");
        // Two changed or new looks and one gone make 3.
        Console.WriteLine($"{differ + before.Count} of {lines.Count} looks differ");
        return differ + before.Count == 0 ? 0 : 1;
    }

    /// <summary>
    /// Refuses a line without a name and a name that comes twice, as either would make the
    /// comparison wrong.
    /// </summary>
    private static Dictionary<string, string> Read(string file)
    {
        Dictionary<string, string> looks = [];
        foreach (var line in File.ReadLines(file))
            if (Split(line) is not { Name.Length: > 0 } look || !looks.TryAdd(look.Name, look.Look)) throw new CommandException($"{file} is no list of looks");
        return looks;
    }

    /// <summary>
    /// Cuts at the first ": ", so a look may contain more of them: "a: b: c" gives "a" and "b: c".
    /// Without one the name is empty, which Read refuses.
    /// </summary>
    private static (string Name, string Look) Split(string line) => line.IndexOf(": ", StringComparison.Ordinal) is >= 0 and var end ? (line[..end], line[(end + 2)..]) : ("", line);
}
