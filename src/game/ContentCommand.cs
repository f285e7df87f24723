/*
 * Checks the written content and offers some tasks around it. Run looks at Document first, then at
 * the tasks "reads", "languages" and "reach", which return without the general check. Otherwise it
 * times a load, gathers findings in content.Files and prints them; "build", "publish" and "power"
 * go on only if there are none. The private methods print their own report and return the exit
 * status, apart from TellPower, which only prints.
 */
using System.Text.RegularExpressions;
using Art;
using Engine;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln;

public sealed partial class ContentCommand : Command
{
    public override string Name => "content";
    public override string Help => "checks the game's content and tells the file and place of each fault";
    [Argument("something else to do", "TASK", "build", "publish", "power", "reads", "reach", "languages")] public string Task { get; set; } = "";
    [Option("battles that 'reads' plays to learn which values abilities need", "N")] public int Battles { get; set; } = 2000;

    [Option("where 'build' writes the documents that a server would send, and 'publish' what a content host serves", "FOLDER")] public string Folder { get; set; } = Path.Combine("out", "content");

    [Option("looks at a game configuration from a server, or at the saved state of a player, and tells what this version cannot take", "FILE")] public string? Document { get; set; }

    public override int Run()
    {
        if (Document is { } document) return TellFaultsOf(document);
        if (Task == "reads")
        {
            List<string> faults = [];
            Console.WriteLine($"the needs of {AbilityReads.Find(Path.Combine(Folders.Content, "game", "abilities", "reads.json"), Battles, faults.Add)} abilities are known");
            faults.ForEach(Console.Error.WriteLine);
            return faults.Count == 0 ? 0 : 1;
        }
        if (Task == "languages") return TellUntranslated();
        if (Task == "reach") return Reach(WrittenContent.Load(Folders.Content));
        // Stays zero if loading fails, so "read in 0 ms" can mean that the content could not be
        // loaded at all.
        var time = TimeSpan.Zero;
        try
        {
            // The content is built first, so that the time measured below is what the game needs at its start.
            ContentBuild.Prepare(Folders.Content);
            var start = TimeProvider.System.GetTimestamp();
            // The result is dropped, as only the time counts; the checks work on the
            // WrittenContent loaded below, which also collects findings.
            GameContent.Load(Folders.Content);
            time = TimeProvider.System.GetElapsedTime(start);
        }
        // The findings below tell what is wrong, and more.
        catch (Exception e) when (e is not OutOfMemoryException) { }
        var content = WrittenContent.Load(Folders.Content);
        ContentCheck.Run(content);
        ContentCheck.FindTextsWithoutUnits(content);
        // Has to follow the other checks: it returns at once if they have found anything, so a
        // look can be reported as missing only after those faults are gone.
        CheckLooks(content);
        // The sort is stable: findings within one file keep the order in which they were reported.
        foreach (var finding in content.Files.Findings.OrderBy(finding => finding.File, StringComparer.Ordinal)) Console.WriteLine(finding);
        var units = content.Config.units;
        Console.WriteLine($"{units.lineup.Count} heroes, {units.npc.Count} enemies, {units.abilities.Count} abilities, {content.Boards.Count} boards; read in {time.TotalMilliseconds:0} ms");
        // Keeps faulty content from being written or published, and gives scripts a status to
        // test.
        if (content.Files.Findings.Count > 0) return 1;
        if (Task == "build") Console.WriteLine($"version {ContentBuild.Write(content.Files, Path.Combine(Folders.Root, Folder))} is in {Folder}");
        if (Task == "publish")
        {
            // Path.Combine lets an absolute Folder replace the root, so the option can also point
            // outside the game's folder.
            var host = Path.Combine(Folders.Root, Folder);
            var latest = ContentBuild.Publish(ContentBuild.Prepare(Folders.Content), host);
            Console.WriteLine($"{host} can be served now; a server names the game configuration {latest.gameConfigVersion}, the global one {latest.globalGameConfig} and the packages {latest.toManifestVersion}");
        }
        if (Task == "power") TellPower(content);
        return 0;
    }

    /// <summary>Checks that units, abilities and boards have a look. Only the client knows which looks there are.</summary>
    internal static void CheckLooks(WrittenContent content)
    {
        // With unreadable files too much would seem to be missing.
        if (content.Files.Findings.Count > 0) return;
        using World world = new(new(540, 960));
        var units = content.Files.Game["units"]!;
        // A path that leads to nothing in the JSON is reported at the whole "units" node, so the
        // fault is not lost.
        Looks.Check(content.Config.units, (path, fault) => content.Files.Report(units.SelectToken(path) ?? units, fault));
    }

    /// <summary>
    /// Returns 0 only for a document of a known kind without faults. The callback prints faults as
    /// they are found and counts them for the last line.
    /// </summary>
    private static int TellFaultsOf(string document)
    {
        try
        {
            var faults = 0;
            var kind = DocumentCheck.Run(File.ReadAllText(document), fault =>
            {
                faults++;
                Console.WriteLine(fault);
            });
            Console.WriteLine(kind == null ? "it is neither a game configuration nor a player's state" : $"it is {kind} with {faults} faults");
            return kind == null || faults > 0 ? 1 : 0;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            throw new CommandException($"{document} cannot be read: {e.Message}");
        }
    }

    private static int TellUntranslated()
    {
        // The list is needed because the faults are both printed and counted; going through the
        // iterator twice would read the files again.
        var faults = FindUntranslated().ToList();
        foreach (var fault in faults) Console.WriteLine(fault);
        Console.WriteLine($"{faults.Count} texts are not translated, or not with all their values");
        return faults.Count == 0 ? 0 : 1;
    }

    /// <summary>Finds texts that other languages lack, and translations that leave out or invent a value.</summary>
    internal static IEnumerable<string> FindUntranslated()
    {
        var english = Read(Path.Combine(Folders.Content, "text"));
        foreach (var folder in Directory.GetDirectories(Path.Combine(Folders.Content, "languages")))
        {
            var texts = Read(folder);
            foreach (var (term, text) in english)
            {
                var translation = texts.GetValueOrDefault(term);
                // A missing translation is passed over if the English has no two letters in a row
                // outside its values: "{0}/{1}" needs none, "{0} HP" does. An existing one must
                // have the same values. The exception for "Marks/" belongs to that second case
                // only, so a missing text of that kind can still be told.
                if (translation == null ? !Words().IsMatch(Value().Replace(text, "")) : Values(text).SequenceEqual(Values(translation)) || term.StartsWith("Marks/", StringComparison.Ordinal)) continue;
                yield return $"{Path.GetFileName(folder)} {term}: {text}{(translation == null ? "" : $" | {translation}")}";
            }
        }

        // Joins the files of a folder into one dictionary and skips what is not a string. For a
        // name that occurs twice the first text met is kept, where ToDictionary alone would throw.
        static Dictionary<string, string> Read(string folder) => Directory.GetFiles(folder, "*.json").SelectMany(file => JObject.Parse(File.ReadAllText(file)).Properties())
            .Where(text => text.Value.Type == JTokenType.String).GroupBy(text => text.Name).ToDictionary(same => same.Key, same => (string)same.First().Value!);
        // Sorted, so a translation may change the order of values but not their number: "{0} of
        // {1}" matches "{1}: {0}", yet not "{0}".
        static IEnumerable<string> Values(string text) => Value().Matches(text).Select(value => value.Value).Order(StringComparer.Ordinal);
    }

    /// <summary>
    /// A value is a placeholder in braces or a tag in angle brackets, up to the first closing sign.
    /// </summary>
    [GeneratedRegex(@"\{[^}]*\}|<[^>]*>")]
    private static partial Regex Value();

    /// <summary>
    /// Two letters of any script side by side count as words; a lone "x" does not.
    /// </summary>
    [GeneratedRegex(@"\p{L}{2}")]
    private static partial Regex Words();

    private static void TellPower(GameContent content)
    {
        var power = new ContentPower(content);
        foreach (var hero in content.Config.units.lineup.Keys) Console.WriteLine($"{hero,-28}{power.OfHero(hero),6}");
        ContentBattles battles = new(content);
        // Battles count from 1, the Campaign list from 0.
        for (var number = 1; number <= battles.Campaign.Count; number++)
        {
            var (enemies, player) = (power.OfEnemies(battles.Campaign[number - 1]), battles.GetExpectedHeroes(number).Power);
            // The cast keeps the fraction: 150 against 200 gives 0.75, where whole numbers would
            // give 0. Above 1 the enemies have more power than the expected heroes.
            Console.WriteLine($"{"battle " + number,-28}{enemies,6} against {player,6}: {(double)enemies / player:0.00}");
        }
    }

    private static int Reach(WrittenContent content)
    {
        ContentReach reach = new(content);
        var unused = 0;
        Tell("units", reach.UnusedUnits);
        Tell("active abilities", reach.UnusedActives);
        Tell("passive abilities", reach.UnusedPassives);
        Tell("traits", reach.UnusedTraits);
        Tell("effects", reach.UnusedEffects);
        return unused == 0 ? 0 : 1;

        // Adds to the counter of Reach, so the exit status is right only after all the calls
        // above.
        void Tell<T>(string what, List<T> missing)
        {
            unused += missing.Count;
            Console.WriteLine($"{missing.Count} {what} that no battle has{(missing.Count == 0 ? "" : ": ")}{string.Join(' ', missing)}");
        }
    }
}
