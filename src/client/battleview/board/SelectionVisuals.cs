using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>The one mark on the board that asks for confirmation.</summary>
public interface IConfirmationCheckmark
{
    void ShowAttackOrAbilityConfirmation(Vector3 position, Quaternion rotation, IUnitAbility? ability, int numFeet);
    void ShowMoveConfirmation(TileView tileView);
    void ShowAbilityConfirmation(TileView tileView);
    void Hide();

    /// <summary>Hides the mark and keeps it hidden until called with false.</summary>
    void ForceHide(bool isHidden);
}

/// <summary>Knows the tile that holds the confirmation mark.</summary>
public interface IKalnTileViews
{
    void ShowConfirmationCheckmark(TileView tile, bool showAsAbilityCheckmark);

    /// <summary>Hides the mark, unless it is on another tile.</summary>
    void HideConfirmationCheckmark(TileView tile);
    bool HasConfirmationCheckmark(TileView tile);
}

/// <summary>Replaces the meshes of a mark that was made for one tile, so that it fits a larger unit.</summary>
public sealed class BossTiles
{
    public MeshFilter? replace;
    public Mesh? with;

    /// <summary>Moves the part into its parent's origin after the change.</summary>
    public bool resetPosition;

    internal static void Assign(BossTiles[] tiles)
    {
        foreach (var tile in tiles)
        {
            if (tile.replace == null || tile.with == null) continue;
            tile.replace.SharedMesh = tile.with;
            if (tile.resetPosition) tile.replace.Transform.LocalPosition = default;
        }
    }
}

/// <summary>Plays the clips of a mark. Each starts from the reset pose, and one that ends is followed by a second of rest.</summary>
internal sealed class MarkPlayer(Behaviour owner)
{
    private Clip _current = null!;
    private Routine? _rest;

    public Clip Current => _current;

    public void Play(ClipPlayer player, Clip reset, Clip clip, bool forceReset = false, bool alwaysRests = false)
    {
        if (player == null || clip == null || !forceReset && clip == _current) return;
        owner.Stop(_rest);
        player.Enabled = true;
        Pose(player, reset);
        player.Add(clip);
        player.Play(clip.Name);
        _current = clip;
        if (alwaysRests || clip.Wrap == WrapMode.Once) _rest = owner.ActiveAndEnabled ? owner.Run(Rest(player)) : null;
    }

    /// <summary>Shows the reset pose at once and stops all motion.</summary>
    public void Reset(ClipPlayer player, Clip reset)
    {
        if (player == null) return;
        owner.Stop(_rest);
        player.Enabled = true;
        Pose(player, reset);
        _current = reset;
        if (owner.ActiveAndEnabled) _rest = owner.Run(Rest(player));
    }

    internal static void Pose(ClipPlayer player, Clip clip)
    {
        if (clip == null) return;
        player.Add(clip);
        player.Play(clip.Name);
        player.Sample();
    }

    private static System.Collections.IEnumerator Rest(ClipPlayer player)
    {
        yield return new WaitSeconds(1);
        if (player != null) player.Enabled = false;
    }
}

/// <summary>The ring below a unit. Its motion tells whether the unit can be chosen, is chosen, is inspected or is a target.</summary>
public sealed class UnitSelectionVisualization : Behaviour
{
    internal const float OnGround = 0.04f;
    private static readonly int _color = Shader.Id("_Color");
    private const float OverWalls = 0.72f, OverBeams = 0.18f;

    /// <summary>The ring's shapes, one for each player index, for units that stand, for those that float, and for those on a bridge.</summary>
    public Mesh[] PlayerRings = [], FloatingRings = [], BridgeRings = [];

    /// <summary>The ring and the additional shape of enemies.</summary>
    public Renderer[] Renderers = [];
    public ClipPlayer Animation = null!;
    public Clip HighlightAsSelectableClip = null!, ShowAsUsableClip = null!, ShowAsSelectedClip = null!, ShowAsEnemyInspectedClip = null!, ShowAsOwnUnitInspectedClip = null!, ShowAsAttackableClip = null!,
        ShowAsAbilityActivableClip = null!, ShowBaseHexClip = null!, ShowAsAiTurnClip = null!, ResetClip = null!, ShowAsPossibleAttackClip = null!, ShowAsPossibleAbilityClip = null!, ShowAsCanSelfCastClip = null!;

    /// <summary>The clips for units that stand on three tiles or more.</summary>
    public Clip ShowAsBossAttackableClip = null!, ShowAsBossPossibleAttackClip = null!, ShowAsBossPossibleAbilityClip = null!, ShowAsBossInspectedClip = null!,
        ShowAsBossFriendlyInspectedClip = null!, ShowAsBossDirectAbilityAttackClip = null!;
    public Clip? ShowAsHelpedClip;

    /// <summary>An additional shape on the rings of enemies, so that they can be told apart without colours.</summary>
    public SceneObject? EnemyShape;
    public BossTiles[] boss3Tiles = [], boss7Tiles = [], machineTles = [];

    private MarkPlayer? _player;
    private Clip? _clipToPlayWhenHidingAdditional;
    private int _numFeet = 1, _playerIndex;
    private bool _isFloating;

    public EntityId EntityId { get; set; }

    private MarkPlayer Player => _player ??= new(this);

    public void SetPlayerIndex(int index, bool isFloating = false)
    {
        (_playerIndex, _isFloating) = (index, isFloating);
        ShowRing(false);
    }

    private void ShowRing(bool isOnBridge)
    {
        var rings = isOnBridge ? BridgeRings : _isFloating ? FloatingRings : PlayerRings;
        if (_playerIndex >= 0 && _playerIndex < rings.Length) Renderers[0].Get<MeshFilter>()!.SharedMesh = rings[_playerIndex];
    }

    /// <summary>Raises the ring on tiles with walls and on bridges, which would hide it, and shows it through a hill that hides a part of the tile.</summary>
    public void Uncover(bool isOverWalls, bool isOnBridge, bool isBehindHill)
    {
        var height = isOverWalls ? OverWalls : isOnBridge ? OverBeams : OnGround;
        ShowRing(isOnBridge);
        Animation.Transform.Find(Art.MarkArt.InnerLight)?.SceneObject.SetActive(!isOnBridge);
        Animation.Transform.LocalPosition = new(0, height, 0);
        foreach (var renderer in Renderers)
        {
            renderer.Transform.LocalPosition = new(0, height - OnGround, 0);
            Show(renderer);
        }
        foreach (var renderer in Animation.GetInChildren<MeshRenderer>())
        {
            if (renderer.SharedMaterial == Art.Materials.Glow) continue;
            Show(renderer);
            // The frame of the chosen one lies over the range that covers the hill.
            renderer.SortingOrder = isBehindHill ? 1 : 0;
        }

        void Show(Renderer renderer) => renderer.SharedMaterial = isBehindHill ? Art.Materials.MarkThroughGround : Art.Materials.Mark;
    }

    public void ShowSide(bool isFriend) => EnemyShape?.SetActive(!isFriend);

    /// <summary>Takes light from the ring of a unit that has acted.</summary>
    internal void Dim(bool isDim)
    {
        foreach (var renderer in Renderers)
            if (isDim) renderer.Block[_color] = Art.Palette.Dark(renderer.SharedMaterial!.Get<Color>(_color), 0.45f);
            else renderer.Block.Remove(_color);
    }

    public void SetNumFeet(int numFeet)
    {
        _numFeet = numFeet;
        if (numFeet is 3 or 7) BossTiles.Assign(numFeet == 3 ? boss3Tiles : boss7Tiles);
    }

    public void SetMachine() => BossTiles.Assign(machineTles);
    public void HighlightAsSelectable() => Play(HighlightAsSelectableClip);
    public void ShowAsUsable() => Play(ShowAsUsableClip);
    public void ShowAsSelected(bool bumpAnimation) => Play(ShowAsSelectedClip, forceReset: bumpAnimation);
    public void ShowAsCanSelfCast() => Play(ShowAsCanSelfCastClip);

    public void ShowAsEnemyInspected() => Play(ShowAsEnemyInspectedClip, ShowAsBossInspectedClip);
    public void ShowAsOwnUnitInspected() => Play(ShowAsOwnUnitInspectedClip, ShowAsBossFriendlyInspectedClip);
    public void ShowAsAvailableAttackTarget() => Play(ShowAsAttackableClip, ShowAsBossAttackableClip);
    public void ShowAsAvailableAbilityTarget() => Play(ShowAsAbilityActivableClip, ShowAsBossDirectAbilityAttackClip);
    public void ShowAsHelped() => Play(ShowAsHelpedClip ?? ShowAsAbilityActivableClip);
    public void ShowAsPossibleAttackTarget() => Play(ShowAsPossibleAttackClip, ShowAsBossPossibleAttackClip);
    public void ShowAsPossibleAbilityTarget() => Play(ShowAsPossibleAbilityClip, ShowAsBossPossibleAbilityClip);

    /// <summary>Shows the basic ring. It comes back whenever another clip over it ends.</summary>
    public void ShowBaseHex()
    {
        Play(ShowBaseHexClip);
        _clipToPlayWhenHidingAdditional = Player.Current;
    }

    internal Clip Shown => Player.Current;

    /// <summary>Whether the ring says more than whose unit it is.</summary>
    internal bool IsMarked => Shown != null && Shown != ResetClip && Shown != ShowBaseHexClip;

    public void HideAdditional()
    {
        if (SceneObject != null) Play(_clipToPlayWhenHidingAdditional ?? ResetClip);
    }

    public void ShowAsAiTurn() => HideAdditional();

    public void HideAll()
    {
        Player.Reset(Animation, ResetClip);
        _clipToPlayWhenHidingAdditional = null;
    }

    private void Play(Clip clip, Clip? ofLargeUnits = null, bool forceReset = false) =>
        Player.Play(Animation, ResetClip, _numFeet >= 3 && ofLargeUnits != null ? ofLargeUnits : clip, forceReset);
}

/// <summary>The marks that lie over a tile.</summary>
public sealed class TileSelectionVisualization : Behaviour
{
    /// <summary>The height above the planks of a bridge.</summary>
    private const float OverPlanks = 0.2f;

    /// <summary>The main overlay of the tile, which shows one material at a time.</summary>
    public MeshRenderer GeneralOverlay = null!;

    /// <summary>The overlay's shapes, which join neighbours with the same overlay to one area. The index has a bit for each edge behind which the area goes on.</summary>
    public Mesh[] GeneralOverlayParts = [];

    /// <summary>The same shapes with a deeper colour, for snow and for the reach of enemies.</summary>
    public Mesh[] GeneralOverlayPartsOnSnow = [];

    /// <summary>The shapes for the reach of enemies with the same index, first those for free tiles and then those for occupied ones and for tiles with an overlay.</summary>
    public Mesh[] ZoneOfTerrorParts = [];

    /// <summary>The shape for the reach of enemies on a tile with one of the player's own heroes. It replaces the <see cref="ZoneOfTerrorParts"/> there.</summary>
    public Mesh? ZoneOfTerrorRim;

    /// <summary>Shows the number of enemies that can reach the tile.</summary>
    public MeshFilter? Strikers;
    public SceneObject ZoneOfTerrorAttackableOverlay = null!, ZoneOfTerrorAbilityOverlay = null!, AbilityAreaOfEffectOverlay = null!, MovementFinalTileOverlay = null!, ObscuredOverlay = null!,
        SheenOverlay = null!;
    public ClipPlayer Animation = null!;
    public Clip ResetClip = null!, ShowAsAbilityActivatableClip = null!, ShowAsPossibleAbilityClip = null!, ShowAsInspectedClip = null!;
    private MarkPlayer? _player;
    private TileSelectionVisualization[] _neighbours = [];
    private Material? _shown;
    private bool _isOccupied, _isRinged;
    private float _strength, _numberHeight;

    /// <summary>The overlay's material; null while there is no overlay.</summary>
    public Material? Shown => _shown;

    public void Show(Material? material)
    {
        if (GeneralOverlay == null || material == _shown) return;
        GeneralOverlay.SharedMaterial = _shown = material;
        GeneralOverlay.SceneObject.SetActive(true);
        JoinNeighbours();
        ShapeZoneOfTerror();
    }

    public void HideGeneralOverlay()
    {
        if (GeneralOverlay == null || _shown == null) return;
        GeneralOverlay.SceneObject.SetActive(false);
        _shown = null;
        JoinNeighbours();
        ShapeZoneOfTerror();
    }

    /// <summary>Fits the overlays to pale ground.</summary>
    internal void UseSnow() => GeneralOverlayParts = GeneralOverlayPartsOnSnow;

    /// <summary>Sets the marks of the neighbouring tiles, in the order of the edges. Some may be missing.</summary>
    internal void SetNeighbours(TileSelectionVisualization[] neighbours) => _neighbours = neighbours;

    /// <summary>Whether a neighbouring tile is higher and can hide a part of this one.</summary>
    internal bool IsBelowHill => _neighbours.Any(next => next != null && next.Transform.Position.Y > Transform.Position.Y + 0.5f);
    public void ShowAttackableZoneOfTerror(bool isOccupied, float strength, bool isRinged) => ShowZoneOfTerror(ZoneOfTerrorAttackableOverlay, isOccupied, strength, isRinged);
    public void ShowAbilityZoneOfTerror(bool isOccupied, float strength, bool isRinged) => ShowZoneOfTerror(ZoneOfTerrorAbilityOverlay, isOccupied, strength, isRinged);

    public void HideZoneOfTerror()
    {
        ZoneOfTerrorAttackableOverlay?.SetActive(false);
        ZoneOfTerrorAbilityOverlay?.SetActive(false);
        Strikers?.SceneObject.SetActive(false);
        JoinZonesOfTerror();
    }

    /// <param name="height">The height of the plants on the tile.</param>
    public void ShowStrikers(int enemies, float height)
    {
        if (Strikers == null) return;
        Strikers.SharedMesh = Art.MarkArt.Number(enemies);
        _numberHeight = height;
        // With a value of its own the number is not merged with the still ground, where weaker marks and ice would lie over it.
        if (Strikers.Get<MeshRenderer>() is { } renderer) renderer.Block[Shader.Id("_Color")] = Color.White;
        if (Strikers.Get<ShapeFollower>() == null) BattleShape.Follow(Strikers, _ => TurnNumber());
        else TurnNumber();
        Strikers.SceneObject.SetActive(true);
    }

    private void TurnNumber()
    {
        var place = Strikers!.Transform;
        (place.LocalRotation, place.LocalScale, place.LocalPosition) = (BattleShape.ToPlayer, new(0.6f), new(0, OverPlanks + _numberHeight, 0));
    }

    private bool IsInZoneOfTerror => ZoneOfTerrorAttackableOverlay is { ActiveSelf: true } || ZoneOfTerrorAbilityOverlay is { ActiveSelf: true };

    private void ShowZoneOfTerror(SceneObject overlay, bool isOccupied, float strength, bool isRinged)
    {
        if (overlay == null || overlay.ActiveSelf) return;
        (_isOccupied, _strength, _isRinged) = (isOccupied, strength, isRinged);
        // An overlay with its own values is not merged with the still ground, so on occupied tiles it is drawn over the unit's ring.
        if (overlay.Get<MeshRenderer>() is { } renderer)
        {
            renderer.SortingOrder = isOccupied ? 1 : 0;
            if (isOccupied || strength < 1) renderer.Block[Shader.Id("_Color")] = new Color(1, 1, 1, strength);
            else renderer.Block.Clear();
        }
        overlay.SetActive(true);
        JoinZonesOfTerror();
    }

    private void JoinZonesOfTerror()
    {
        Shape();
        ShapeZoneOfTerror();
        foreach (var neighbour in _neighbours) neighbour?.ShapeZoneOfTerror();
    }

    private void ShapeZoneOfTerror()
    {
        if (!IsInZoneOfTerror || ZoneOfTerrorParts.Length == 0) return;
        // On ground to which the player can move, its own colour has to be seen.
        var isFaint = _isOccupied || _shown != null;
        var open = 0;
        for (var i = 0; i < _neighbours.Length && !_isRinged; i++)
            if (_neighbours[i] is { IsInZoneOfTerror: true } neighbour && neighbour._strength >= _strength) open |= 1 << i;
        foreach (var overlay in (ReadOnlySpan<SceneObject>)[ZoneOfTerrorAttackableOverlay, ZoneOfTerrorAbilityOverlay])
            if (overlay?.Get<MeshFilter>() is { } shape) shape.SharedMesh = _isRinged && ZoneOfTerrorRim != null ? ZoneOfTerrorRim : ZoneOfTerrorParts[open + (isFaint ? ZoneOfTerrorParts.Length / 2 : 0)];
    }

    public void ShowObscuredOverlay() => ObscuredOverlay?.SetActive(true);
    public void HideObscuredOverlay() => ObscuredOverlay?.SetActive(false);
    public void ShowAbilityAreaOfEffect() => AbilityAreaOfEffectOverlay?.SetActive(true);
    public void HideAbilityAreaOfEffect() => AbilityAreaOfEffectOverlay?.SetActive(false);
    public void ShowFinalMovementTileOverlay() => MovementFinalTileOverlay?.SetActive(true);
    public void HideFinalMovementTileOverlay() => MovementFinalTileOverlay?.SetActive(false);

    /// <summary>Does nothing, because the <see cref="GeneralOverlay"/> already shows the range of movement.</summary>
    public void ShowMovementRange() { }
    public void HideMovementRange() { }

    public void ShowAsAbilityActivatable() => Play(ShowAsAbilityActivatableClip);
    public void ShowAsInspected() => Play(ShowAsInspectedClip);
    public void ShowAsPossibleAbility() => Play(ShowAsPossibleAbilityClip);
    public void HideAdditional() => Play(ResetClip);

    private void JoinNeighbours()
    {
        Shape();
        foreach (var neighbour in _neighbours) neighbour?.Shape();
    }

    private void Shape()
    {
        if (_shown == null || GeneralOverlayParts.Length == 0) return;
        var open = 0;
        for (var i = 0; i < _neighbours.Length; i++)
        {
            if (_neighbours[i]?._shown == _shown) open |= 1 << i;
        }
        // The lines of the enemies' reach cover those of the overlay, so that its fill has to be seen there.
        GeneralOverlay.Get<MeshFilter>()!.SharedMesh = (IsInZoneOfTerror && GeneralOverlayPartsOnSnow.Length > 0 ? GeneralOverlayPartsOnSnow : GeneralOverlayParts)[open];
    }

    private void Play(Clip clip) => (_player ??= new(this)).Play(Animation, ResetClip, clip, alwaysRests: true);
}

/// <summary>The confirmation mark as it stands on the board.</summary>
[FrameOrder(101)]
public sealed class ConfirmationCheckmarkView : Behaviour
{
    public ClipPlayer Animation = null!;

    /// <summary>The tick itself, for small and for large targets. It stays upright when the ground below it turns.</summary>
    public Transform ConfirmAttackCheckMark = null!, BossConfirmAttackCheckMark = null!;

    /// <summary>The picture of the tick on the screen.</summary>
    public RectTransform Tick = null!;
    public Clip ShowAsConfirmAttackClip = null!, ShowAsConfirmAbilityClip = null!, ShowAsConfirmMoveClip = null!, Reset = null!, ShowAsBossConfirmAttackClip = null!, ShowAsBossConfirmAbilityClip = null!;
    public BossTiles[] boss3Tiles = [], boss7Tiles = [];

    /// <summary>Whether the tick stands beside the target instead of over it: above the unit's bars and the forecast, which may be wider than the tile.</summary>
    internal bool IsBeside { get; set; }
    
    /// <summary>The size of the tick in canvas units, and half of it in the world.</summary>
    internal const float TickSize = 60, Radius = TickSize / 2 * UnitRoom.BarWidthInWorld / UnitRoom.BarWidth;

    private static readonly Vector3[] _beside = [new(1.55f, 0, 1.6f), new(-1.55f, 0, 1.6f), new(1.55f, 0, 0.6f), new(-1.55f, 0, 0.6f)];

    protected override void OnLateFrame()
    {
        if (Camera.Main is not { } camera || Tick == null) return;
        var canvas = (RectTransform)Tick.Parent!;
        (Tick.AnchoredPosition, Tick.LocalScale) = (UiUtils.PositionOf3dIn2d(camera, ConfirmAttackCheckMark.Position, canvas), new(UnitRoom.ScaleFor(camera, canvas.Rect.Height)));
    }

    public void ShowAsConfirmAttack(Vector3 position, Quaternion rotation, int numFeet) =>
        Show(position, rotation, numFeet, ShowAsConfirmAttackClip, ShowAsBossConfirmAttackClip);
    public void ShowAsConfirmAbility(Vector3 position, Quaternion rotation, int numFeet) =>
        Show(position, rotation, numFeet, ShowAsConfirmAbilityClip, ShowAsBossConfirmAbilityClip);
    public void ShowAsConfirmMove(Vector3 position) => Show(position, default, 0, ShowAsConfirmMoveClip, null);

    private void Show(Vector3 position, Quaternion rotation, int numFeet, Clip small, Clip? large)
    {
        var isLarge = numFeet > 2;
        UpdatePositionAndRotation(position, isLarge ? rotation : Quaternion.Identity, isLarge ? numFeet : 0);
        if (Animation == null || (isLarge ? large : small) is not { } clip) return;
        MarkPlayer.Pose(Animation, Reset);
        Animation.Add(clip);
        Animation.Play(clip.Name);
    }

    private void UpdatePositionAndRotation(Vector3 position, Quaternion rotation, int numFeet)
    {
        Transform.Position = position;
        Transform.LocalRotation = rotation;
        TurnToPlayer();
        if (numFeet is 3 or 7) BossTiles.Assign(numFeet == 3 ? boss3Tiles : boss7Tiles);
    }

    internal void TurnToPlayer()
    {
        var upright = Quaternion.Inverse(Transform.LocalRotation) * BattleShape.ToPlayer;
        if (BossConfirmAttackCheckMark != null) BossConfirmAttackCheckMark.LocalRotation = upright;
        if (ConfirmAttackCheckMark != null) (ConfirmAttackCheckMark.LocalRotation, ConfirmAttackCheckMark.LocalPosition) = (upright, IsBeside ? FindRoom(upright) : default);
    }

    /// <summary>Returns the place at the right or left of the target, beside its head or its body, where the tick covers less of the neighbours' faces and bars.</summary>
    private Vector3 FindRoom(Quaternion upright)
    {
        Vector3[] ways = [.. _beside.Select(it => Vector3.Transform(it, upright))];
        if (Camera.Main is not { } camera) return ways[0];
        List<Rect> read = [.. SceneObject.FindAll<IOverUnit>().SelectMany(static it => it.Places)];
        return ways.MinBy(way =>
        {
            var (middle, size) = (camera.WorldToScreen(Transform.ToWorld(way)), 2 * Radius * Display.Size.Y / (2 * camera.Size));
            Rect place = new(middle.X - size / 2, middle.Y - size / 2, size, size);
            return read.Sum(it => UnitRoom.Common(it, place));
        });
    }
}

/// <summary>The one mark on the board that asks the player to confirm an action with a second tap.</summary>
public sealed class ConfirmationCheckmark : IConfirmationCheckmark, IDisposable
{
    private ConfirmationCheckmarkView? _confirmationCheckmark;
    private bool _isForceHidden;

    public ConfirmationCheckmark(KalnVisualConfiguration visualConfiguration)
    {
        if (visualConfiguration.ConfirmationCheckmarkPrefab is not { } template) return;
        var view = _confirmationCheckmark = EngineObject.Clone(template);
        BattleShape.Follow(view, _ => view.TurnToPlayer());
        _confirmationCheckmark.SceneObject.SetActive(false);
    }

    /// <param name="tap">Taps a place on the board. Returns whether the place could be reached.</param>
    public void LetKeysConfirm(Func<Vector3, bool> tap)
    {
        if (_confirmationCheckmark is { } view) view.SceneObject.Add<GoldMark>().Confirm = () => tap(view.Transform.Position);
    }

    /// <returns>The position of the target whose tick is shown at this point of the screen; null without one.</returns>
    public Vector3? FindTargetOfTick(Vector2 screenPoint, Camera camera)
    {
        if (_confirmationCheckmark is not { IsBeside: true, ConfirmAttackCheckMark: { } mark } view || !view.SceneObject.ActiveSelf) return null;
        var (middle, rim) = (camera.WorldToScreen(mark.Position) with { Z = 0 }, camera.WorldToScreen(mark.Position + camera.Transform.Right * ConfirmationCheckmarkView.Radius) with { Z = 0 });
        return Vector3.Distance(middle, new(screenPoint, 0)) <= Vector3.Distance(middle, rim) ? view.Transform.Position : null;
    }

    public void ShowMoveConfirmation(TileView tileView) => ShowPlace(tileView.Position);
    public void ShowPlace(Vector3 position) => SwitchOn()?.ShowAsConfirmMove(position);
    public void ShowAbilityConfirmation(TileView tileView) => SwitchOn()?.ShowAsConfirmAbility(tileView.Position, Quaternion.Identity, 1);

    public void ShowAttackOrAbilityConfirmation(Vector3 position, Quaternion rotation, IUnitAbility? ability, int numFeet)
    {
        if (ability == null || SwitchOn() is not { } view) return;
        view.IsBeside = numFeet < 3;
        if (ability.IsRegularAttack) view.ShowAsConfirmAttack(position, rotation, numFeet);
        else if (ability.IsRegularHeal || ability.IsRegularRepair || ability.IsActiveAbility) view.ShowAsConfirmAbility(position, rotation, numFeet);
    }

    public void Hide()
    {
        if (!_isForceHidden && _confirmationCheckmark != null) _confirmationCheckmark.SceneObject.SetActive(false);
    }

    public void ForceHide(bool isHidden)
    {
        Hide();
        _isForceHidden = isHidden;
    }

    public void Dispose()
    {
        if (_confirmationCheckmark != null) EngineObject.Destroy(_confirmationCheckmark.SceneObject);
        _confirmationCheckmark = null;
    }

    private ConfirmationCheckmarkView? SwitchOn()
    {
        if (_isForceHidden || _confirmationCheckmark == null) return null;
        _confirmationCheckmark.IsBeside = false;
        _confirmationCheckmark.SceneObject.SetActive(true);
        return _confirmationCheckmark;
    }
}

/// <summary>Knows which tile holds the confirmation mark.</summary>
public sealed class TileViews(IConfirmationCheckmark confirmationCheckmark) : IKalnTileViews
{
    private TileView? _currentTile;
    private bool _isConfirmationCheckmarkForceHidden;

    public void ShowConfirmationCheckmark(TileView tile, bool showAsAbilityCheckmark)
    {
        if (_isConfirmationCheckmarkForceHidden) return;
        _currentTile = tile;
        if (showAsAbilityCheckmark) confirmationCheckmark.ShowAbilityConfirmation(tile);
        else confirmationCheckmark.ShowMoveConfirmation(tile);
    }

    public void HideConfirmationCheckmark(TileView tile)
    {
        if (_isConfirmationCheckmarkForceHidden || tile != _currentTile) return;
        confirmationCheckmark.Hide();
        _currentTile = null;
    }

    public bool HasConfirmationCheckmark(TileView tile) => tile == _currentTile;

    public void ForceHideConfirmationCheckmarkVisibility(bool isHidden)
    {
        if (isHidden)
        {
            confirmationCheckmark.Hide();
            _currentTile = null;
        }
        _isConfirmationCheckmarkForceHidden = isHidden;
    }
}
