using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using Newtonsoft.Json.Linq;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lets a developer paint the tiles of a board and fight on it at once. A saved board is written into the content's own file.</summary>
public sealed class BoardEditor : Behaviour
{
    private const int Order = 940;
    private const char Nothing = ' ';
    private const float PaletteWidth = 620, Foot = 150, Slant = 0.87f, PreviewWidth = 900;

    private readonly List<(char Letter, string Name, Color Color)> _kinds = [];
    private KalnUniverse _universe = null!;
    private List<BoardConfiguration> _boards = null!;
    private BoardConfiguration _board = null!;
    private string _boardOfBattle = "";
    private Action? _fight;
    private int _spawnPointSet;
    private char[][] _rows = [];
    private char _chosen = '.';
    private bool _isChanged;
    private SceneObject? _page;
    private TextLabel _title = null!;
    private Image[,] _tiles = new Image[0, 0];
    private SelectionOverlay? _pointed;

    private IBattleAndEditorFlowControls _arrows = null!;

    /// <summary>Whether there is no battle that listens to the keys.</summary>
    private bool _isAlone;

    /// <summary>Opens a board without a battle. The arrows lead to the others.</summary>
    /// <param name="index">The index of the board in <see cref="GetBoards"/>.</param>
    internal static void ShowAlone(int index, bool isPreview, KalnUniverse? universe)
    {
        var boards = GetBoards(universe);
        BoardsAlone alone = new(universe);
        alone.Arrows = new(alone, () => boards);
        if (isPreview) alone.Arrows.PreviewBoard(boards[index]);
        else alone.Arrows.EditBoard(boards[index]);
    }

    /// <param name="fight">Restarts the battle on this board; null without a battle.</param>
    /// <param name="arrows">The arrows that lead to other boards, and back.</param>
    internal static void Show(BoardConfiguration board, int spawnPointSet, KalnUniverse? universe, IBattleAndEditorFlowControls arrows, Action? fight)
    {
        var it = Get(universe, arrows);
        // The first board that is shown is that of the battle.
        if (it._boardOfBattle == "") (it._boardOfBattle, it._fight) = (board.Id, fight);
        it._spawnPointSet = spawnPointSet;
        it.Open(board);
    }

    /// <summary>Shows the units' starting places. The board can't be changed there.</summary>
    internal static void Preview(BoardConfiguration board, KalnUniverse? universe, IBattleAndEditorFlowControls arrows) => Get(universe, arrows).Look(board);

    internal static void Close()
    {
        foreach (var open in SceneObject.FindAll<BoardEditor>()) Destroy(open.SceneObject);
    }

    /// <summary>Returns all boards in the order of the arrows.</summary>
    internal static List<BoardConfiguration> GetBoards(KalnUniverse? universe) =>
        // The universe of a single battle has no boards, so they are loaded from the content.
        [.. (universe!.Boards.Count > 0 ? universe.Boards : GameContent.Load(Path.GetDirectoryName(Folder)!).Boards).OrderBy(board => board.Id, StringComparer.Ordinal)];

    private static BoardEditor Get(KalnUniverse? universe, IBattleAndEditorFlowControls arrows)
    {
        if (SceneObject.FindAll<BoardEditor>() is [var open, ..]) return open;
        var it = Layer("BoardEditor", Order).Add<BoardEditor>();
        (it._universe, it._boards, it._arrows, it._isAlone) = (universe!, GetBoards(universe), arrows, SceneObject.FindAll<KalnMainView>().Length == 0);
        return it;
    }

    private static string Folder => ContentFolder.Of("boards");

    /// <summary>Returns the file of a board, as some boards are others under a second name.</summary>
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
        // The first line of the file is the farthest row.
        _rows = [.. File.ReadAllLines(FindFile(_board.Id)).Where(row => row.Length > 0).Reverse().Select(row => row.ToCharArray())];
        _isChanged = false;
        Build();
    }

    private Image BeginPage()
    {
        if (_page != null) Destroy(_page);
        (_tiles, _pointed) = (new Image[0, 0], null);
        var page = Shape.New<Image>("Page", "ground", this).Stretch();
        (page.Sprite, page.RaycastTarget, _page) = (Sprite.White, true, page.SceneObject);
        _title = Text("", "title", page, Align.UpperLeft, 40, -24, 900, 80);
        ShowTitle();
        At(Act("", "button.icon", page, () => Destroy(SceneObject), "close"), Align.UpperRight, -24, -24, 88, 88);
        return page;
    }

    private void Look(BoardConfiguration board)
    {
        (_board, _isChanged) = (board, false);
        var page = BeginPage();
        var picture = At(Shape.New<RawImage>("Board", "", page), Align.MiddleCenter, 0, -40, PreviewWidth, PreviewWidth * 340 / 300);
        picture.Texture = BoardPreview.Create(board, _spawnPointSet, _universe);
        AddArrows(At(Row(page, 16), Align.LowerLeft, 40, 30, PaletteWidth, 88), "Change");
    }

    /// <summary>Adds buttons that do the same as the arrow keys.</summary>
    private void AddArrows(EngineObject place, string other)
    {
        Act("<", "button", place, _arrows.OnArrowLeftPressed);
        Act(">", "button", place, _arrows.OnArrowRightPressed);
        Act(other, "button", place, _arrows.OnArrowUpPressed);
    }

    private void Build()
    {
        var page = BeginPage();

        var kinds = Grid(At(Shape.New<RectTransform>("Kinds", "", page), Align.UpperLeft, 40, -120, PaletteWidth, 700), 190, 10).Stretch();
        foreach (var (letter, name, _) in _kinds)
            Act(name, letter == _chosen ? "button.chosen" : "button", kinds, () =>
            {
                _chosen = letter;
                Build();
            });
        var foot = At(Row(page, 16), Align.LowerLeft, 40, 30, PaletteWidth, 88);
        AddArrows(foot, "Look");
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
        foreach (var effect in _board.SpawnPointSets.ElementAtOrDefault(_spawnPointSet)?.TileEffectSpawnPoints ?? [])
            if (effect.Column < width && effect.Row < height) ShowEffect(_tiles[effect.Column, effect.Row], effect, side / 2);
        var pointed = KalnVisuals.Configuration?.EditorSelectionOverlay is { } own ? EngineObject.Clone(own, ground).GetOrAddComponent<RectTransform>() : Shape.New<RectTransform>("Pointed", "", ground);
        _pointed = At(pointed, Align.LowerLeft, 0, 0, side * 0.95f, side * Slant * 0.95f).SceneObject.GetOrAddComponent<SelectionOverlay>();
    }

    /// <summary>Shows a tile effect that is there when the battle begins, with the number of its turns.</summary>
    private static void ShowEffect(Image tile, TileEffectSpawnPointConfiguration effect, float size)
    {
        var sign = At(Shape.New<Image>($"{effect.EffectType}", "", tile), Align.MiddleLeft, 0, 0, size * 0.9f, size * 0.9f);
        (sign.Sprite, sign.RaycastTarget) = (KalnVisuals.UnitEffectSprite(effect.EffectType), false);
        Text($"{effect.Turns}", "title", tile, Align.MiddleRight, 0, 0, size, size);
    }

    /// <summary>Paints all tiles that a held finger or mouse button passes.</summary>
    protected override void OnFrame()
    {
        if (_isAlone) KalnMainView.Listen(_arrows);
        ShowPointed();
        foreach (var finger in Devices.Fingers)
            for (var column = 0; column < _tiles.GetLength(0); column++)
                for (var row = 0; row < _tiles.GetLength(1); row++)
                    if (_tiles[column, row].RectTransform.OnScreen().Contains(finger.Position)) Paint(column, row);
    }

    /// <summary>Shows the chosen kind of tile where the pointer would paint it.</summary>
    private void ShowPointed()
    {
        if (_pointed == null) return;
        foreach (var tile in _tiles)
        {
            if (!tile.RectTransform.OnScreen().Contains(Devices.Pointer)) continue;
            var place = _pointed.Get<RectTransform>()!;
            if (place.AnchoredPosition == tile.RectTransform.AnchoredPosition && _pointed.HasPreview) return;
            place.AnchoredPosition = tile.RectTransform.AnchoredPosition;
            var preview = _pointed.ShowTilePreview(tile.SceneObject).Get<Image>()!.Stretch();
            preview.Color = _kinds.Find(kind => kind.Letter == _chosen).Color.WithAlpha(0.6f);
            return;
        }
        _pointed.HideTilePreview();
    }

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

    /// <summary>Writes the board into its file; battles use it from now on. ./play content reports what else the content needs for it.</summary>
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

/// <summary>Leads from board to board where there is no battle to return to.</summary>
internal sealed class BoardsAlone(KalnUniverse? universe) : IBattleAndEditorFlowActions
{
    public BattleAndEditorFlowController Arrows { get; set; } = null!;

    public void EditBoard(BoardConfiguration boardConfig, int spawnPointSetIndex) => BoardEditor.Show(boardConfig, spawnPointSetIndex, universe, Arrows, null);
    public void PreviewBoard(BoardConfiguration boardConfig) => BoardEditor.Preview(boardConfig, universe, Arrows);
    public void StartBattleOfActiveGameSource(bool skipUnitDeployment) => BoardEditor.Close();
    public void StartNextBattle() => BoardEditor.Close();
    public void RestartLastBattle() => BoardEditor.Close();
}

/// <summary>Shows the kind of tile that is being placed.</summary>
public sealed class SelectionOverlay : Behaviour
{
    private SceneObject? _tilePreview;

    public bool HasPreview => _tilePreview != null;

    public SceneObject ShowTilePreview(SceneObject tileTemplate)
    {
        HideTilePreview();
        var preview = EngineObject.Clone(tileTemplate, Transform);
        preview.Transform.LocalPosition = default;
        preview.Transform.Rotation = Quaternion.Identity;
        foreach (var collider in preview.GetInChildren<Collider>(true)) collider.Enabled = false;
        return _tilePreview = preview;
    }

    public void HideTilePreview()
    {
        if (_tilePreview != null) Destroy(_tilePreview);
        _tilePreview = null;
    }

    public void Rotate(float degrees) => _tilePreview?.Transform.Rotation = Turn.About(Vector3.UnitY, degrees);
}
