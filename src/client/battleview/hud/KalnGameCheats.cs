using System.Diagnostics.CodeAnalysis;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Cheats for developers, which end, change or speed up battles.</summary>
public sealed class KalnGameCheats : Behaviour
{
    /// <summary>The panel's template. Buttons don't hand their listeners on to copies, so that each copy is built by itself.</summary>
    public static readonly AssetBundleReference Panel = new("developers", "GameCheats");

    private const string SurvivalBattles = "survival", NoEffect = "NO EFFECT";
    private const int ManyShots = 99;

    private static readonly EffectType[] _tileEffects = [.. Enum.GetValues<EffectType>()
        .Where(it => StaticBattleRules.Effect.IsTileEffect(it) || StaticBattleRules.Effect.GetReplaceableEffectType(it) == ReplaceableEffectType.TileEffect).OrderBy(it => it.ToString(), StringComparer.Ordinal)];
    private static readonly int[] _tileEffectTurns = [1, 2, 3, 5, 10];

    internal TextLabel BattleIdText = null!, MapIdText = null!;
    internal SceneObject NextStepAIButton = null!, RarityCap = null!;
    internal Dropdown RarityDropdowns = null!;
    internal Dropdown? TileEffects;
    private KalnRunner? _runner;
    private KalnGameViews? _kalnGameViews;
    private CombatLogScreen? _log;
    private bool _isLogging;

    public void Init(KalnRunner runner, KalnGameViews? kalnGameViews) => (_runner, _kalnGameViews, _isLogging) = (runner, kalnGameViews, false);
    public void Dispose()
    {
        if (TileEffects != null) TileEffects.Index = 0;
        (_runner, _kalnGameViews) = (null, null);
        if (_log != null) Destroy(_log.SceneObject);
        _log = null;
    }

    public void Show()
    {
        if (_runner == null) return;
        // The log is filled only after it was opened for the first time, because it costs time.
        if (!_isLogging) _runner.Subscribe(_runner.CombatLogger!);
        _isLogging = true;
        SceneObject.SetActive(true);
        var battle = _runner.Configuration!;
        (BattleIdText.Text, MapIdText.Text) = ("Battle: " + battle.Id, "Map: " + battle.Board.Id);
        var isSurvival = battle.Id?.Contains(SurvivalBattles, StringComparison.Ordinal) == true;
        var chosen = RarityDropdowns.Options.Count > 0 ? RarityDropdowns.Index : 0;
        RarityDropdowns.Options.Clear();
        if (isSurvival) RarityDropdowns.Options.AddRange(Enum.GetNames<Rarity>());
        RarityDropdowns.Index = chosen;
        RarityCap.SetActive(isSurvival);
    }

    public void Hide() => SceneObject.SetActive(false);

    /// <summary>Does nothing. The decisions of the computer are shown by <see cref="OnDebug"/>.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "Nothing is switched here.")]
    public void ShowDebugAI(bool value) { }

    public void OnCheatWin() => _kalnGameViews?.CheatFinishBattle(BattleEndReason.PlayerWon);
    public void OnCheatLose() => _kalnGameViews?.CheatFinishBattle(BattleEndReason.EnemyWon);

    /// <summary>Opens the log of abilities.</summary>
    public void OnLog()
    {
        if (_runner?.CombatLogger is not { } logger) return;
        if (_log == null) _log = At(Shape.New<RectTransform>("CombatLog", "", GetInParents<Canvas>()!), Align.MiddleCenter, 0, 0, 1032, 1300).SceneObject.Add<CombatLogScreen>();
        _log.SceneObject.SetActive(true);
        _log.Init(logger, _runner.Match.GetState());
    }

    /// <summary>Writes the details of each tile on it, or removes them.</summary>
    public void ToggleBoardInfo()
    {
        var tiles = _kalnGameViews?.GetAllTileViews() ?? [];
        // A developers' option may have added the details already.
        var isShown = tiles.Any(static tile => tile.ShowsDebugInfo);
        foreach (var tile in tiles)
        {
            if (isShown) tile.HideDebugLogic();
            else tile.ShowDebugInfo();
        }
    }

    /// <summary>Gives the player's machine many shots, or only one if it has many.</summary>
    public void ToggleAmmunition()
    {
        if (_runner == null || _kalnGameViews == null) return;
        var player = _runner.Match.GetState().Get(_kalnGameViews.FirstPlayerEntityIdOfHumanOnThisDevice)?.GetPlayerComponent();
        if (player == null) return;
        var shots = player.Ammo == ManyShots ? 1 : ManyShots;
        _runner.Apply(new SetAmmoMessage(player.PlayerId, shots));
        // After the battle the used shots are taken from this resource.
        Globals.Get()?.userProgression?.resourceProgression.Cheat_UpdateResourceAmount(KalnMeta.ResourceType.machinesOfWarAmmo, shots);
    }

    /// <summary>Opens a panel with everything that happens in the battle, to search for errors.</summary>
    public void OnDebug() => Globals.Get().menuSystems.debugSettingsMenu.Get()!.Show<DebugBattlePanel>();

    /// <summary>Lets the computer play the whole turn at once, whichever player's turn it is.</summary>
    public void NextAIStep() => _kalnGameViews?.RunComputerActionsNow();

    /// <summary>Sets the rarity of the heroes of all players.</summary>
    public void OnSetRarity()
    {
        if (_runner == null || RarityDropdowns.Options.Count == 0) return;
        var rarity = (Rarity)RarityDropdowns.Index;
        var state = _runner.Match.GetState();
        foreach (var player in state.GetPlayers())
        {
            foreach (var enemy in state.GetEnemyPlayers(player, false))
            {
                enemy.GetComponent<PlayerComponent>().CurrentRarity = rarity;
                foreach (var unit in _runner.BattleQuery.GetAllUnits(enemy.Id))
                {
                    if (!unit.HasTrait(UnitTrait.Hero)) continue;
                    KalnViewLogger.AddBreadcrumb(KalnCore.LogTopic.BattleVisuals, "Cheats: Set unit rarity: {0}", unit.Id);
                    _runner.Apply(new CheatTransformUnitRarityMessage(unit.Id, rarity));
                }
            }
        }
    }

    internal void Build()
    {
        const float Whole = 268, Half = 130, Turns = 76;
        Panel("card", this, Align.UpperLeft, 0, 0, 300, 662);
        BattleIdText = Text("", "caption", this, Align.UpperLeft, 16, -10, 270, 34);
        MapIdText = Text("", "caption", this, Align.UpperLeft, 16, -42, 270, 34);
        Choice("WIN", "button.green", 84, OnCheatWin, Half);
        Choice("LOSE", "button.danger", 84, OnCheatLose, Half, Whole - Half);
        NextStepAIButton = Choice("PLAY TURN", "button", 180, NextAIStep).SceneObject;
        Choice("LOG", "button", 276, OnLog, Half);
        Choice("TILES", "button", 276, ToggleBoardInfo, Half, Whole - Half);
        Choice("SHOTS", "button", 372, ToggleAmmunition, Half);
        Choice("DEBUG", "button", 372, OnDebug, Half, Whole - Half);
        TileEffects = At(Shape.New<Dropdown>("TileEffects", "", this), Align.UpperLeft, 16, -468, Whole - Turns - 8, 88);
        TileEffects.Options.AddRange([NoEffect, .. _tileEffects.Select(it => it.ToString())]);
        TileEffects.Changed.Add(index => TileEffectClicker.StaticEffectType = index > 0 ? _tileEffects[index - 1] : EffectType.None);
        var turns = At(Shape.New<Dropdown>("TileEffectTurns", "", this), Align.UpperLeft, 16 + Whole - Turns, -468, Turns, 88);
        turns.Options.AddRange(_tileEffectTurns.Select(it => $"{it}"));
        // The choice from an earlier battle is replaced by the one that is shown here.
        TileEffectClicker.StaticTurns = _tileEffectTurns[turns.Index];
        turns.Changed.Add(index => TileEffectClicker.StaticTurns = _tileEffectTurns[index]);
        var rarity = At(Shape.New<RectTransform>("RarityCap", "", this), Align.UpperLeft, 16, -566, 268, 88);
        RarityCap = rarity.SceneObject;
        RarityDropdowns = At(Shape.New<Dropdown>("Rarity", "", rarity), Align.MiddleLeft, 0, 0, 178, 88);
        At(Shape.New<Button>("SetRarity", "button", rarity).Text("SET"), Align.MiddleRight, 0, 0, 84, 88).Clicked.Add(OnSetRarity);
        Hide();

        Button Choice(string text, string style, float y, Action onTap, float width = Whole, float x = 0)
        {
            var button = At(Shape.New<Button>(text, style, this).Text(text), Align.UpperLeft, 16 + x, -y, width, 88);
            button.Clicked.Add(onTap);
            return button;
        }
    }
}

internal static class GameCheatsPanel
{
    [Recipe("developers", "GameCheats")]
    public static SceneObject Make() => new SceneObject("Cheats", typeof(RectTransform)).Add<KalnGameCheats>().Stretch().SceneObject;
}

/// <summary>Lets developers add an effect to a tile by a tap, or remove it.</summary>
public static class TileEffectClicker
{
    /// <summary>The effect that a tap adds. With the value "None" taps work as usual.</summary>
    public static EffectType StaticEffectType { get; set; } = EffectType.None;
    public static int StaticTurns { get; set; } = 1;
}
