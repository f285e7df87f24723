using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using Newtonsoft.Json.Linq;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets a developer paint the tiles of a board and fight on it at once. What is saved goes into the content's own file.</summary>
public sealed class BoardEditor : Behaviour
{
    private const int Order = 940;
    private const char Nothing = ' ';
    private const float PaletteWidth = 620, Foot = 150, Slant = 0.87f;

    private readonly List<(char Letter, string Name, Color Color)> _kinds = [];
    private KalnUniverse _universe = null!;
    private List<BoardConfiguration> _boards = null!;
    private BoardConfiguration _board = null!;
    private string _boardOfBattle = "";
    private Action? _fight;
    private char[][] _rows = [];
    private char _chosen = '.';
    private bool _isChanged;
    private SceneObject? _page;
    private TextLabel _title = null!;
    private Image[,] _tiles = new Image[0, 0];

    /// <param name="boardId">None begins with the first board.</param>
    /// <param name="fight">Begins the battle anew that takes place on this board.</param>
    internal static void Show(string? boardId, KalnUniverse universe, Action? fight)
    {
        var it = SceneObject.FindAll<BoardEditor>() is [var open, ..] ? open : Layer("BoardEditor", Order).Add<BoardEditor>();
        (it._universe, it._boardOfBattle, it._fight) = (universe, boardId ?? "", fight);
        // A battle that was opened alone has brought no others.
        it._boards = [.. (universe.Boards.Count > 0 ? universe.Boards : GameContent.Load(Path.GetDirectoryName(Folder)!).Boards).OrderBy(board => board.Id, StringComparer.Ordinal)];
        it.Open(it._boards.Find(board => board.Id == boardId) ?? it._boards[0]);
    }

    internal static bool IsOpen => SceneObject.FindAll<BoardEditor>().Length > 0;

    private static string Folder => ContentFolder.Of("boards");

    /// <summary>Some boards are others under a further name.</summary>
    private static string FindFile(string board)
    {
        var own = Path.Combine(Folder, $"{board}.txt");
        if (File.Exists(own)) return own;
        var aliases = JObject.Parse(File.ReadAllText(Path.Combine(Folder, "aliases.json")));
        return Path.Combine(Folder, $"{aliases.Properties().FirstOrDefault(it => it.Value.Any(name => (string?)name == board))?.Name}.txt");
    }

    private void Open(BoardConfiguration board)
    {
        _board = board;
        _kinds.Clear();
        _kinds.Add((Nothing, "Nothing", Theme.Color("ink")));
        var types = _universe.GetTileConfigurations().ToDictionary(type => type.Id);
        foreach (var (name, type) in JObject.Parse(File.ReadAllText(Path.Combine(Folder, "tiles.json"))))
            foreach (var (height, letter) in ((string?)type!["letters"] ?? "").Index())
                if (letter != Nothing) _kinds.Add((letter, height == 0 ? name : $"{name} {height}", BoardPreview.ColourOf(types[name], height)));
        // The first line is the farthest row.
        _rows = [.. File.ReadAllLines(FindFile(_board.Id)).Where(row => row.Length > 0).Reverse().Select(row => row.ToCharArray())];
        _isChanged = false;
        Build();
    }

    private void Build()
    {
        if (_page != null) Destroy(_page);
        var page = Shape.New<Image>("Page", "ground", this).Stretch();
        (page.Sprite, page.RaycastTarget, _page) = (Sprite.White, true, page.SceneObject);
        _title = Text("", "title", page, Align.UpperLeft, 40, -24, 900, 80);
        ShowTitle();
        At(Act("", "button.icon", page, () => Destroy(SceneObject), "close"), Align.UpperRight, -24, -24, 88, 88);

        var kinds = Grid(At(Shape.New<RectTransform>("Kinds", "", page), Align.UpperLeft, 40, -120, PaletteWidth, 700), 190, 10).Stretch();
        foreach (var (letter, name, _) in _kinds)
            Act(name, letter == _chosen ? "button.chosen" : "button", kinds, () =>
            {
                _chosen = letter;
                Build();
            });
        var foot = At(Row(page, 16), Align.LowerLeft, 40, 30, PaletteWidth, 88);
        Act("<", "button", foot, () => Turn(-1));
        Act(">", "button", foot, () => Turn(1));
        Act("Save", "button", foot, Save);
        if (_fight != null && _board.Id == _boardOfBattle)
            Act("Fight here", "button.primary", foot, () =>
            {
                Save();
                Destroy(SceneObject);
                _fight();
            });

        var (width, height) = (_rows.Max(row => row.Length), _rows.Length);
        var room = Get<RectTransform>()!.Rect.Size - new Vector2(PaletteWidth + 120, Foot);
        var side = Math.Min(room.X / width, room.Y / (height + 0.5f) / Slant);
        var ground = At(Shape.New<RectTransform>("Tiles", "", page), Align.MiddleRight, -60, 0, width * side, (height + 0.5f) * side * Slant);
        _tiles = new Image[width, height];
        for (var column = 0; column < width; column++)
            for (var row = 0; row < height; row++)
            {
                // Every other column lies half a tile higher, as in a battle.
                var tile = _tiles[column, row] = At(Shape.New<Image>($"{column}/{row}", "", ground), Align.LowerLeft, column * side, (row + (column & 1) * 0.5f) * side * Slant, side * 0.95f, side * Slant * 0.95f);
                tile.Sprite = Sprite.White;
                Colour(column, row);
            }
    }

    /// <summary>A finger or mouse button that is held paints all that it passes.</summary>
    protected override void OnFrame()
    {
        foreach (var finger in Devices.Fingers)
            for (var column = 0; column < _tiles.GetLength(0); column++)
                for (var row = 0; row < _tiles.GetLength(1); row++)
                    if (_tiles[column, row].RectTransform.OnScreen().Contains(finger.Position)) Paint(column, row);
    }

    private void Turn(int by) => Open(_boards[(_boards.IndexOf(_board) + by + _boards.Count) % _boards.Count]);
    private char GetLetter(int column, int row) => column < _rows[row].Length ? _rows[row][column] : Nothing;

    private void Paint(int column, int row)
    {
        if (GetLetter(column, row) == _chosen) return;
        if (column >= _rows[row].Length) _rows[row] = new string(_rows[row]).PadRight(column + 1, Nothing).ToCharArray();
        _rows[row][column] = _chosen;
        _isChanged = true;
        Colour(column, row);
        ShowTitle();
    }

    private void Colour(int column, int row) => _tiles[column, row].Color = _kinds.Find(kind => kind.Letter == GetLetter(column, row)).Color;
    private void ShowTitle() => _title.Text = $"Board {_board.Id}{(_isChanged ? ", changed" : "")}";

    /// <summary>From now on battles take place on it as it is here. What else the content lacks for it, ./play content tells.</summary>
    private void Save()
    {
        if (!_isChanged) return;
        File.WriteAllLines(FindFile(_board.Id), _rows.Reverse().Select(row => new string(row)));
        var read = GameContent.Load(Path.GetDirectoryName(Folder)!).Boards;
        foreach (var board in _boards)
            if (read.Find(it => it.Id == board.Id) is { } now) (board.Tiles, board.Width, board.Height) = (now.Tiles, now.Width, now.Height);
        _isChanged = false;
        ShowTitle();
    }
}
