/*
 * Turns the drawn maps and three JSON tables of the boards folder into one array of tile types and
 * one of finished boards. The tile types come first, because they fill the table of letters that
 * each map is then looked up in. A board's columns are built once, then written out under its own
 * name and each alias, with spawn sets and platforms. Faults go to the findings of the
 * ContentFiles passed in, so one bad map does not stop the others.
 */
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>
/// Reads the boards. They are drawn with letters, the last row first. tiles.json says what the letters mean, spawns.json where each team starts, aliases.json which boards have further names.
/// </summary>
internal static class BoardFiles
{
    public static (JArray Tiles, JArray Boards) Read(ContentFiles content, string folder)
    {
        JArray tiles = [], boards = [];
        // A missing folder gives empty arrays and no finding, while a missing table inside it is
        // reported by Load and read as empty.
        if (!Directory.Exists(folder)) return (tiles, boards);
        var (types, spawns, aliases) = (Load("tiles"), Load("spawns"), Load("aliases"));
        var letters = new Dictionary<char, (string Id, int Elevation)>();
        foreach (var (id, token) in types) content.Attempt(token!, () => Tile(id, (JObject)token!));
        foreach (var path in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal)) content.Attempt(spawns, () => Board(path));
        return (tiles, boards);

        void Tile(string id, JObject type)
        {
            // The place of a letter in the text is its elevation: with "abc", a is at 0, b at 1
            // and c at 2. A letter used twice keeps the later meaning.
            foreach (var (letter, elevation) in ((string?)type["letters"] ?? "").Select((letter, i) => (letter, i))) letters[letter] = (id, elevation);
            type.Remove("letters");
            type.AddFirst(new JProperty("Id", id));
            tiles.Add(type);
        }

        JObject Load(string name) => content.Load(Path.Combine(folder, name + ".json"), $"boards/{name}.json");

        void Board(string path)
        {
            var id = Path.GetFileNameWithoutExtension(path);
            var file = $"boards/{id}.txt";
            // Row 0 is the last line of the file that is not empty, and it alone sets the width.
            // Longer rows are cut, and shorter ones are filled with unplayable tiles.
            var rows = File.ReadAllLines(path).Where(row => row.Length > 0).Reverse().ToArray();
            var width = rows.Length == 0 ? 0 : rows[0].Length;
            var columns = new JArray();
            for (var c = 0; c < width; c++)
            {
                var column = new JArray();
                for (var r = 0; r < rows.Length; r++)
                {
                    var letter = c < rows[r].Length ? rows[r][c] : ' ';
                    var tile = new JObject();
                    if (letter == ' ') tile["ForceUnplayable"] = true;
                    else if (letters.TryGetValue(letter, out var type))
                    {
                        tile["TileId"] = type.Id;
                        if (type.Elevation != 0) tile["Elevation"] = type.Elevation;
                    }
                    else content.Report(new ContentFinding(file, $"{c}/{r}", $"there is no tile for '{letter}'"));
                    // A tile with an unknown letter is added too, without an id, so that the rows
                    // above it keep their numbers.
                    column.Add(tile);
                }
                columns.Add(new JObject { ["Tile"] = column });
            }
            Add(id);
            foreach (var alias in aliases[id] ?? new JArray()) Add((string)alias!);

            void Add(string name)
            {
                // Looked up by the file's id, not by the name, so aliases share its spawn points.
                var own = spawns["boards"]?[id] as JObject;
                var board = new JObject { ["Id"] = name, ["Width"] = width, ["Height"] = rows.Length, ["Tiles"] = columns };
                board["SpawnPointSets"] = new JArray((own?["sets"] as JArray ?? ["standard"]).Select(set => Set(set, own)));
                if (own?["platforms"] is JArray platforms)
                    board["BossPlatforms"] = new JArray(platforms.Select(points =>
                    {
                        var feet = Points((string)points!, 0);
                        return new JObject { ["Size"] = feet.Count, ["Tiles"] = feet, ["InitialSpawnPosition"] = true };
                    }));
                boards.Add(board);
            }
        }

        JObject Set(JToken name, JObject? own)
        {
            var set = new JObject();
            if (spawns["sets"]?[(string)name!] is not JObject groups)
            {
                content.Report(name, $"there are no spawn points '{name}'");
                return set;
            }
            set["SpawnPointGroups"] = new JArray(groups.Properties().Select(group =>
            {
                // A first word without a slash is the machine's position: "Top 3/4 5/6" gives two
                // points facing 3. The group's name then has no say in the direction.
                var words = ((string)group.Value!).Split(' ');
                var machine = words[0].Contains('/') ? null : words[0];
                // Teams begin facing each other: direction 3 for the second one.
                var points = Points(string.Join(' ', machine is null ? words : words[1..]), (machine is null ? group.Name.StartsWith("Team2") : machine == "Top") ? 3 : 0);
                var result = new JObject { ["TeamWithPlayerIndex"] = group.Name, ["SpawnPoints"] = points };
                if (machine is not null) result["MachineOfWarPosition"] = machine;
                return result;
            }));
            foreach (var key in new[] { "TileEffectSpawnPoints", "GameModeTiles" })
                if (own?[key] is JArray list) set[key] = list.DeepClone();
            if (own?["DeploymentCameraZ"] is { } z) (set["OverrideDeploymentCameraZ"], set["DeploymentCameraZ"]) = (true, z.DeepClone());
            return set;
        }
    }

    /// <summary>A point marked with a star is for the power-ups that come at the end of a wave.</summary>
    private static JArray Points(string text, int direction) => new(text.Split(' ').Select(point =>
    {
        // "3/4*" becomes column 3, row 4, WaveComplete. Points need exactly one space between
        // them: an empty piece fails in int.Parse, and the board is left out with a finding.
        var numbers = point.TrimEnd('*').Split('/');
        var result = new JObject { ["Column"] = int.Parse(numbers[0]), ["Row"] = int.Parse(numbers[1]) };
        if (direction != 0) result["Direction"] = direction;
        if (point.EndsWith('*')) result["SpawnPointType"] = "WaveComplete";
        return result;
    }));
}
