using Art;
using Engine;
using KalnBattle;
using KalnClient.Boards;

namespace KalnClient;

/// <summary>Creates the catalogue of all visuals for battles from the game's configuration.</summary>
public static class ContentUniverse
{
    /// <summary>The lands of the campaigns' boards, which are named after places.</summary>
    private static readonly Dictionary<string, Theme> _lands = new()
    {
        ["C1_02"] = Theme.temperate, ["C1_03"] = Theme.arctic, ["C5_01"] = Theme.mars, ["C5_05"] = Theme.temperate, ["C5_06"] = Theme.voyamere, ["GB_Hestovar_01"] = Theme.mars,
    };

    /// <param name="units">The units with their IDs in battles. Levels don't matter.</param>
    public static KalnUniverse Create(IEnumerable<UnitConfiguration> units, List<TileConfiguration> tiles, List<BoardConfiguration> boards)
    {
        var all = units.DistinctBy(unit => UnitNamingConventions.GetUnitIdForUniverse(unit.Id)).ToList();
        UnitArt.Know(all);
        return new()
        {
            Units = [.. all.Select(CreateUnit)],
            Tiles = [.. BoardSetup.Tiles(tiles)],
            Boards = boards, SpawnPoint = BoardSetup.SpawnPoint(false), MachineOfWarSpawnPoint = BoardSetup.SpawnPoint(true),
            VisualConfiguration = new()
            {
                BattleHudDefaultStatColor = Engine.Views.Theme.Color("text"), BattleHudModifiedStatColor = Engine.Views.Theme.Color("green"), BattleHudDecreasedStatColor = Engine.Views.Theme.Color("enemy"),
                UnitViewEffectSpriteMap =
                [
                    Sign(ViewEffectType.GenericBuff, "PowerBuff"), Sign(ViewEffectType.GenericDebuff, "WoundDebuff"),
                    Sign(ViewEffectType.ObscuredByTerrain, "Forest"), Sign(ViewEffectType.TileFire, "Fire"), Sign(ViewEffectType.Shield, "Shield"),
                    Sign(ViewEffectType.TileIce, "Ice"), Sign(ViewEffectType.TileContaminated, "Poison"), Sign(ViewEffectType.Held, "Chain"), Sign(ViewEffectType.TileWeb, "Web"),
                ],
            },
        };

        static ViewEffectTypeToSprite Sign(ViewEffectType effect, string name) => new() { Key = effect, Value = IconArt.Get("passive", name) };
    }

    public static KalnBoardType CreateBoard(BattleConfigBoardConfiguration board) => BoardSetup.Look(board, GetTheme(board.Id ?? ""));

    /// <summary>Returns the land that the board's ID names, or the one where the board lies.</summary>
    public static Theme GetTheme(string boardId)
    {
        foreach (var theme in Enum.GetValues<Theme>())
        {
            if (boardId.Contains(theme.ToString(), StringComparison.OrdinalIgnoreCase)) return theme;
        }
        return _lands.GetValueOrDefault(boardId);
    }

    /// <summary>Creates an asset from the package of a board: its look or its lightmap. Generated ground has the light in its colours, so its lightmap is plain.</summary>
    public static EngineObject? CreateBoardAsset(BattleConfigBoardConfiguration board, string asset) =>
        asset == NamingConventions.Board.BoardVisualAssetName(board.Id, false) ? CreateBoard(board) : asset == LightmapOf(board.Id) ? Materials.Ground : null;

    public static bool IsBoardAsset(string boardId, string asset) => asset == NamingConventions.Board.BoardVisualAssetName(boardId, false) || asset == LightmapOf(boardId);

    private static string LightmapOf(string? boardId) => boardId + "_Lightmap";

    private static KalnUnitType CreateUnit(UnitConfiguration unit)
    {
        bool Has(UnitTrait trait) => unit.Traits.Contains(trait);
        var (isMachine, flies, isBig, isTiny) = (Has(UnitTrait.MachineOfWar), Has(UnitTrait.Flying), Has(UnitTrait.BigTarget), Has(UnitTrait.Diminutive));
        return new()
        {
            unitId = UnitNamingConventions.GetUnitIdForUniverse(unit.Id), isReady = true, IsMachineOfWar = isMachine, Prefab = new() { guid = "unit:" + unit.Id }, MidPrefab = new() { guid = "hero:" + unit.Id },
            Sprite = new() { guid = "portrait:" + unit.Id }, RoundPortrait = new() { guid = "portrait:" + unit.Id },
            MovementType = flies ? UnitMovementType.Levitating : isBig ? UnitMovementType.Heavy : isTiny ? UnitMovementType.Light : UnitMovementType.Medium,
            ShowCameraShakeAfterMove = isBig && !flies, SoundAfterMove = isBig && !flies ? AbilityArt.Sound("impact") : null, ElevateInBushes = isTiny && !flies,
            // An object that is fixed to the ground doesn't turn to its attacker.
            NoRotationOnHit = Has(UnitTrait.Object), Handedness = UnitBuilder.IsLeftHanded(UnitLooks.Describe(unit)) ? UnitHandednessType.Left : UnitHandednessType.Right,
        };
    }
}
