/*
 * Decides which files and lines are to be changed. The constructor turns names into paths relative
 * to the root and, if a commit is given, reads the changed lines from git. The other methods only
 * compare with these. Has for a file comes before Has for a line.
 */
using System.Text.RegularExpressions;

namespace Kaln.Breaks;

/// <summary>What is to be changed: folders, files, classes, or the lines that have changed since a commit.</summary>
internal sealed partial class Chosen
{
    private readonly List<string> _paths = [];
    /// <summary>
    /// Null without a commit, and then every line counts.
    /// </summary>
    private readonly Dictionary<string, HashSet<int>>? _lines;

    public Chosen(string root, IEnumerable<string> names, string? since)
    {
        foreach (var name in names)
        {
            var path = Path.GetRelativePath(root, Path.GetFullPath(name));
            if (Path.Exists(Path.Combine(root, path))) _paths.Add(path);
            else
            {
                // A name that is no path is looked up as a type in the text of the sources. Each
                // file that declares it is taken as a whole, so a partial class brings several.
                var files = Directory.EnumerateFiles(Path.Combine(root, "src"), "*.cs", SearchOption.AllDirectories).Where(it => Regex.IsMatch(File.ReadAllText(it), $@"\b(class|record|struct|interface) {Regex.Escape(name)}\b")).ToList();
                if (files.Count == 0) throw new BreaksException($"there is no file, folder or class {name}");
                _paths.AddRange(files.Select(it => Path.GetRelativePath(root, it)));
            }
        }
        if (since != null) _lines = ReadLines(Shell.Read("git", "-C", root, "diff", "-U0", "--no-prefix", since, "--", "src"));
        if (_paths.Count == 0) _paths.Add("src");
    }

    /// <summary>
    /// The slash keeps src/Map from matching src/Mapper.cs.
    /// </summary>
    public bool Has(string file) => _paths.Exists(it => file == it || file.StartsWith(it + "/", StringComparison.Ordinal) || it == ".") && _lines?.ContainsKey(file) != false;

    /// <summary>
    /// Throws for a file that the difference doesn't contain.
    /// </summary>
    public bool Has(string file, int line) => _lines?[file].Contains(line) != false;

    /// <summary>
    /// True in both directions: the folder contains something chosen, or lies inside it.
    /// </summary>
    public bool Touches(string folder) => _paths.Exists(it => it == "." || (it + "/").StartsWith(folder + "/", StringComparison.Ordinal) || folder.StartsWith(it + "/", StringComparison.Ordinal));

    private static Dictionary<string, HashSet<int>> ReadLines(string difference)
    {
        Dictionary<string, HashSet<int>> all = [];
        HashSet<int> lines = [];
        foreach (var line in difference.Split('\n'))
            if (line.StartsWith("+++ ", StringComparison.Ordinal)) all[line[4..]] = lines = [];
            else if (Hunk().Match(line) is { Success: true } hunk)
                lines.UnionWith(Enumerable.Range(int.Parse(hunk.Groups[1].Value), hunk.Groups[2].Success ? int.Parse(hunk.Groups[2].Value) : 1));
        return all;
    }

    [GeneratedRegex(@"^@@ \S+ \+(\d+)(?:,(\d+))? @@")] private static partial Regex Hunk();
}
