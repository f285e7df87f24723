/*
 * Opens a window on one battle of the campaigns, or plays a row of them without a display. Run
 * checks the options and fills the fields with either a single battle or a BattleRow, and calls
 * the base class last, because Open reads those fields. Open starts the row if there is one and
 * otherwise hands the battle to BattleScene. Pile can first move both sides' spawn points to the
 * middle of the board, which changes the configuration it is given.
 */
using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

public sealed class BattleCommand : WindowCommand
{
    private const int HeroLevel = 1;

    public override string Name => "battle";
    public override string Help => "opens straight into a battle, which the computer plays for both sides";
    [Argument("the battle's place in the campaigns, one after the other", "ID")] public string Id { get; set; } = "1";
    [Option("repeats the battle that this number draws; another one each time without it", "S", Min = 0)] public int? Seed { get; set; }
    [Option("how fast it is played: normal, faster or fastest; without it as the player has chosen", "SPEED")] public BattleSpeed? Speed { get; set; }
    [Option("lets these units fight, on the ID-th board: your side's names, a slash, and the other's, such as hero1,hero2/enemy:5", "SIDES")] public string? Units { get; set; }
    [Option("you lead the heroes")] public bool Play { get; set; }
    [Option("both sides begin in one pile in the middle of the board, to see whether everybody in it is known")] public bool Crowd { get; set; }
    [Option("shows the developers' panel: end the battle, let the computer play a turn, list what abilities did")] public bool Cheats { get; set; }

    [Option("plays N battles from this one on without a display, and prints frames and memory of each", "N", Max = 1000)] public int? Row { get; set; }

    protected override bool Hidden => base.Hidden || Row is not null;

    private BattleConfiguration? _battle;
    private BattleDeployment? _deployment;
    private BattleRow? _row;

    public override int Run()
    {
        var source = new ContentBattleSource(HeroLevel);
        if (!int.TryParse(Id, out var number) || number < 1 || number > source.Count) throw new CommandException($"there is no battle '{Id}'; the campaign has the battles 1 to {source.Count}");
        if (Row is not null && (Play || Capture is not null || Measure is not null)) throw new CommandException("--row excludes --play, --capture and --measure");
        MersenneTwister random = new(Seed ?? Environment.TickCount);
        // BattleRow adds the number of battles already played to this seed, so a single draw here
        // gives each battle of the row a seed of its own.
        if (Row is not null) _row = new(source, number, Row.Value, Seed ?? random.Next(int.MaxValue - 1), Speed ?? BattleSpeed.Normal);
        // Named units go before Play: hero1,hero2/enemy:5 gives the sides [hero1, hero2] and
        // [enemy:5]. The deployment then stays null, as only CreateToPlay supplies one.
        if (Units?.Split('/') is { } sides)
        {
            if (sides.Length != 2 || Array.Exists(sides, side => side == "")) throw new CommandException("--units takes two sides with a slash between them");
            _battle = source.Create(number, sides[0].Split(','), sides[1].Split(','), PlayerType.Human);
        }
        else if (Play) (_battle, _deployment) = source.CreateToPlay(number);
        else _battle = source.Create(number, random, PlayerType.Human);
        if (Crowd) Pile(_battle);
        return base.Run();
    }

    /// <summary>Places the units around the middle of the board, one side after the other in turn.</summary>
    /// <param name="onSteps">Whether to begin at a place where a unit stands higher than the one behind it.</param>
    internal static void Pile(BattleConfiguration battle, bool onSteps = false)
    {
        var (board, walls) = (battle.Board, battle.Tiles.Where(tile => tile.WalkableType != WalkableType.Walkable).Select(tile => tile.Id).ToHashSet());
        // Whole division: a board 9 wide and 7 high has its middle at column 4, row 3.
        Vector2 middle = new(board.Width / 2, board.Height / 2);
        List<(int Column, int Row)> free = [.. from column in Enumerable.Range(0, board.Width) from row in Enumerable.Range(0, board.Height)
            where board.Tiles[column].Tile[row] is { ForceUnplayable: false } tile && !walls.Contains(tile.TileId) select (column, row)];
        // False sorts before true, so with onSteps both tiles of a step come first; without it the
        // keys are equal and distance alone decides. Odd columns count as half a row further on:
        // column 3, row 4 is measured as row 4.5.
        List<(int Column, int Row)> places =
            [.. free.OrderBy(at => onSteps && !(IsStep(at.Column, at.Row) || IsStep(at.Column, at.Row - 1))).ThenBy(at => Vector2.DistanceSquared(new(at.Column, at.Row + (at.Column & 1) / 2f), middle))];
        // With two groups, the first takes places 0, 2, 4 and the second 1, 3, 5, which mixes the
        // sides. Each set starts at place 0 again, so only the points within one set are sure to
        // differ.
        foreach (var set in board.SpawnPointSets)
            for (var (group, next) = (0, 0); group < set.SpawnPointGroups.Count; next = ++group)
                foreach (var point in set.SpawnPointGroups[group].SpawnPoints)
                {
                    // Running out of places ends the whole method, and points not yet reached keep
                    // their positions.
                    if (next >= places.Count) return;
                    ((point.Column, point.Row), next) = (places[next], next + set.SpawnPointGroups.Count);
                }

        bool IsStep(int column, int row) => free.Contains((column, row)) && free.Contains((column, row + 1)) && board.Tiles[column].Tile[row].Elevation > board.Tiles[column].Tile[row + 1].Elevation;
    }

    protected override void Open(World world)
    {
        if (_row is not null)
        {
            _row.Start(world);
            return;
        }
        // The callback captures the variable, not its value, so it sees the view that Open returns
        // once that is assigned.
        KalnMainView view = null!;
        view = BattleScene.Open(_battle!, Seed, speed: null, autoPlay: !Play, reason =>
        {
            if (Play) BattleResults.Open(view, reason, null, view.RestartLastBattle);
            return Play;
        }, _deployment);
        // Without a speed the setting stays as it is, whereas the cheat mode is set either way.
        if (Speed is { } speed) Globals.Get().settings.SetGameSpeed(speed);
        Globals.Get().settings.SetCheatMode(Cheats);
        // Escape quits for somebody who only watches. A player leaves by the pause menu.
        if (!Play) QuitOnEscape(world);
    }
}
