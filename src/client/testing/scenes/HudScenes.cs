using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A part of what lies over a battle, without the battle. Buttons in its middle lead through what it can show.</summary>
internal abstract class HudScene : BaseTest
{
    private const int StepsOrder = 200, Ammo = 3;
    private const float Width = 900, ButtonWidth = 280;

    /// <summary>There is no battle to ask.</summary>
    protected static readonly IVisualBattleQuery _visualBattleQuery = Answers.Create<IVisualBattleQuery>((question, arguments) => question switch
    {
        nameof(IVisualBattleQuery.GetCurrentAbilityCooldown) => ((IUnitAbility)arguments[1]).CooldownTurns, nameof(IVisualBattleQuery.GetPlayerAmmoFromMachine) => Ammo, _ => null,
    });

    protected KalnGameHud ShowHud(FlyoutManager flyouts)
    {
        var hud = Layer("Hud").Add<KalnGameHud>();
        hud.Init(new() { FlyoutManager = flyouts }, flyouts, new(), TestDouble.New<TestFeatureUnlocker>().Object);
        hud.SetupBattle(Answers.Create<IGameModeSource>((question, _) => question == "get_" + nameof(IGameModeSource.Options) ? new GameModeOptions() : null), new(), new(), new());
        hud.SetVisualBattleQuery(_visualBattleQuery);
        hud.InitAbilitySelectionHud(new());
        hud.Show();
        return hud;
    }

    protected static FlyoutManager CreateFlyouts(out Camera camera)
    {
        camera = new SceneObject("Camera").Add<Camera>();
        (camera.Transform.Position, camera.Orthographic) = (new(0, 0, -10), true);
        var flyouts = FlyoutManager.Create();
        flyouts.SceneObject.KeepAcrossScenes = false;
        flyouts.SetupBattle(camera);
        return flyouts;
    }

    /// <summary>Developers read it in English.</summary>
    protected static ColumnLayout Offer(params ReadOnlySpan<(string Name, Action OnTap)> steps)
    {
        var place = At(Stack(Layer("Steps", StepsOrder)), Align.MiddleCenter, 0, 0, Width, 0);
        place.SceneObject.Add<FitContent>().Height = true;
        var grid = Grid(place, ButtonWidth, 12);
        foreach (var (name, onTap) in steps) Step(name, grid, onTap);
        return grid;
    }

    protected static Button Step(string name, EngineObject grid, Action onTap)
    {
        var button = Act("", "button", grid, onTap);
        (button.SceneObject.Name, WordsOf(button).Wrap, WordsOf(button).Text) = (name, true, name);
        return button;
    }

    protected static TextLabel WordsOf(Button button) => button.GetInChildren<TextLabel>(inactive: true)[0];
}

/// <summary>The ring of abilities: what can be used, what has no target, and what is blocked, cooling down or too dear.</summary>
internal sealed class AbilitySelectionHudScene : HudScene
{
    private const int MostPiercing = 100, MostExtraPiercing = 25, Attacker = 1;

    private static readonly UnitAbility _firstAbility = Active(ActiveAbilityType.NormalAttack, TargetingOptions.KalnNormalAttackOptions);

    private KalnAbilitySelectionHud _abilitySelectionHud = null!;
    private DamageProfileType _damageProfileType;
    private bool _hasTarget;

    public override string Name => "ability_selection_hud_test";

    protected override void Show(GallerySheet sheet)
    {
        var flyouts = CreateFlyouts(out _);
        _abilitySelectionHud = ShowHud(flyouts)._abilitySelectionHud;
        _abilitySelectionHud.Init(
            (_, _) => KalnVisuals.NormalAttackSprite(_damageProfileType), (_, _) => (int)(Rng.Value() * MostPiercing), (_, _) => (int)(Rng.Value() * MostExtraPiercing), AbilityTappedCallback,
            _visualBattleQuery, flyouts);
        Offer(
            ("Test1", Test1), ("Test2", () => Show(true, DamageProfileType.Flame, _firstAbility, Passive(TriggeredAbilityType.HawkEye))),
            ("Test3", () => Show(true, DamageProfileType.Particle, _firstAbility, Active(ActiveAbilityType.Heal, TargetingOptions.NormalHealingOptions), ForHonor(false), Passive(TriggeredAbilityType.RaiseSkeletons))),
            ("Test4", () => Show(false, DamageProfileType.Blast, _firstAbility, Lightning(), ForHonor(true), Passive(TriggeredAbilityType.RaiseSkeletons))),
            ("Test5", () =>
            {
                var blocked = Lightning();
                blocked.Block(EffectType.Taunted_CantUseAbility);
                Show(true, DamageProfileType.Acid, _firstAbility, blocked);
            }),
            ("TestMachineOfWar", () => Show(true, _damageProfileType, Lightning(1))), ("TestMachineOfWarCooldown", () => Show(true, _damageProfileType, Lightning(1, 1))),
            ("TestNotEnoughAmmo", () => Show(true, _damageProfileType, Lightning(6))));
        Test1();
    }

    private void Test1() => Show(true, DamageProfileType.Chain, _firstAbility, Lightning(), Passive(TriggeredAbilityType.HawkEye));

    private void Show(bool hasTarget, DamageProfileType damageProfileType, params List<IUnitAbility> abilities)
    {
        (_hasTarget, _damageProfileType) = (hasTarget, damageProfileType);
        foreach (var ability in abilities) ability.ActiveAbility?.UpdateUsage(true);
        // Otherwise the ring takes them for those of the same unit.
        _abilitySelectionHud.SceneObject.SetActive(false);
        _abilitySelectionHud.Show(new Entity((EntityId)Attacker), null, abilities, selectFirstAbility: true);
    }

    private void AbilityTappedCallback(IUnitAbility ability, KalnAbilitySelectionHud.AbilityState abilityState)
    {
        if (ability.IsBlocked) _abilitySelectionHud.ShowBlocked(ability);
        else if (abilityState == KalnAbilitySelectionHud.AbilityState.Normal || abilityState == KalnAbilitySelectionHud.AbilityState.Confirmable && _hasTarget)
            _abilitySelectionHud.SelectIfPossible(ability);
        else if (abilityState == KalnAbilitySelectionHud.AbilityState.Confirmable) _abilitySelectionHud.ShowInvalid(ability, new GenericBrokenTargetingRule(TargetingRule.CasterHasNotMoved));
    }

    private static UnitAbility Active(ActiveAbilityType type, TargetingOptions options, int? ammo = null, int cooldown = 0) => new(type, options, new(1), new(), cooldown, ammo);
    private static UnitAbility Passive(TriggeredAbilityType type) => new(type, new(1), new(), null);
    private static UnitAbility Lightning(int? ammo = null, int cooldown = 0) => Active(ActiveAbilityType.ChainLightning, TargetingOptions.KalnNormalAttackOptions, ammo, cooldown);

    private static UnitAbility ForHonor(bool isSelfCasting) =>
        Active(ActiveAbilityType.ForHonor, new(isSelfCasting, TargetingRange.CustomRange(1), RangedBool.False, TargetingRule.CasterIsPossibleTarget));
}

/// <summary>The turn goes from the player to an enemy, then to an ally.</summary>
internal sealed class BattleHudScene : HudScene
{
    private const int MaxFixedArmor = 50, Players = 3, Ally = 2;

    private readonly int[] _turnsByPlayer = new int[Players];
    private KalnGameHud _hud = null!;
    private MatchView _match = null!;
    private int _currentPlayerId;

    public override string Name => "battle_HUD_test";

    protected override void Show(GallerySheet sheet)
    {
        _hud = ShowHud(CreateFlyouts(out _));
        _match = new(MaxFixedArmor);
        Array.Clear(_turnsByPlayer);
        _currentPlayerId = 0;
        Offer(("ChangeTurn", ChangeTurn));
        UpdateHud();
    }

    private void ChangeTurn()
    {
        _currentPlayerId = (_currentPlayerId + 1) % Players;
        _turnsByPlayer[_currentPlayerId]++;
        UpdateHud();
    }

    private void UpdateHud()
    {
        var isPerson = _currentPlayerId == 0;
        _match.SetCurrentPlayer((EntityId)_currentPlayerId, _turnsByPlayer[_currentPlayerId], isPerson, isCurrentPlayerEnvironment: false, isCurrentPlayerAlliedToHumanPlayer: _currentPlayerId == Ally);
        // The first turn of a battle is not announced, and here it is over soon.
        _hud.PrepareTurn(_match, isFirstTurn: _turnsByPlayer[_currentPlayerId] == 0, () => { });
        _hud.StartTurn(_match, () => { }, 0);
    }
}

/// <summary>What flies up from the place of a tap.</summary>
internal sealed class FlyoutManagerScene : HudScene
{
    private const int MostDamage = 149;
    private const float Distance = 4;

    private Camera _camera = null!;

    public override string Name => "battle_flyout_manager_test";

    protected override void Show(GallerySheet sheet)
    {
        var flyouts = CreateFlyouts(out _camera);
        Offer(
            ("OnOutOfRangeTap", () => flyouts.ShowNoTargetsInfRange(At(), forHudUi: false)), ("OnNoActionsLeftTap", () => flyouts.ShowNoActionsLeft(At())), ("OnEnemyTurnTap", () => flyouts.ShowEnemyTurn(At())),
            ("OnHealthAndArmourDamageTap", () => flyouts.ShowHpAndArmorAndShieldChange(Damage(), Damage(), Damage(), At(), IsEven(), wasEvaded: false, wasWoundedBeforeHeal: true, IsEven() ? DamageType.Magical : DamageType.Physical)),
            ("OnHealthDamageTap", () => flyouts.ShowHpAndArmorAndShieldChange(Damage(), 0, 0, At(), IsEven(), wasEvaded: false, wasWoundedBeforeHeal: false, null)),
            ("OnGenericMessageTap", () => flyouts.ShowGenericMessage("", At())));
    }

    private Vector3 At() => _camera.ScreenRay(Devices.Fingers is [var finger, ..] ? finger.Position : Devices.Pointer) is var ray ? ray.Origin + ray.Direction * Distance : default;
    private static int Damage() => Rng.Range(1, MostDamage + 1);
    private static bool IsEven() => Rng.Range(0, 2) == 0;
}

/// <summary>Ten turns with six waves, step by step.</summary>
internal sealed class WavesProgressHudScene : HudScene
{
    private enum State { StartEnemyTurn = 0, SpawnEnemies = 1, StartPlayerTurn = 2 }

    private static readonly List<int> _spawnTurns = [1, 3, 5, 6, 8, 10];

    private WavesProgressHud _hud = null!;
    private EngineObject _steps = null!;
    private TextLabel _changeTurnButtonText = null!;
    private readonly List<SceneObject> _finishWaveButtons = [];
    private State _state;
    private int _turn;

    public override string Name => "battle_waves_hud_test";

    protected override void Show(GallerySheet sheet)
    {
        _hud = InitScreen<WavesProgressHud>();
        _steps = Offer(("Show", HandleOnShowTapped));
        _changeTurnButtonText = WordsOf(Step("Next turn", _steps, HandleOnNextTurnTapped));
        _finishWaveButtons.Clear();
        HandleOnShowTapped();
    }

    private void HandleOnShowTapped()
    {
        foreach (var button in _finishWaveButtons.ToArray()) Return(button);
        (_state, _turn) = (State.StartEnemyTurn, 1);
        _hud.Show(_spawnTurns, (_, _) => { }, (_, _) => { }, () => { });
        _hud.HandleNewEnemyTurnStarted(_turn);
        RefreshButtons();
    }

    private void HandleOnNextTurnTapped()
    {
        _state = (State)(((int)_state + 1) % 3);
        switch (_state)
        {
            case State.SpawnEnemies: _hud.HandleEnemyWaveStartedSpawning(); break;
            case State.StartPlayerTurn: _hud.HandleNewPlayerTurnStarted(_turn); break;
            default:
                _hud.HandleNewEnemyTurnStarted(++_turn);
                // Nobody comes.
                if (!_spawnTurns.Contains(_turn)) _state = State.SpawnEnemies;
                break;
        }
        RefreshButtons();
    }

    private void RefreshButtons()
    {
        _changeTurnButtonText.Text = _state switch { State.StartEnemyTurn => "Start spawning enemies", State.SpawnEnemies => "Change to player turn", _ => "Change to enemy turn" };
        if (_state != State.StartEnemyTurn) return;
        var (turn, wave) = (_turn, _spawnTurns.IndexOf(_turn) + 1);
        SceneObject button = null!;
        button = Step($"Finish Wave {wave}", _steps, () =>
        {
            _hud.CompleteWave(turn);
            Return(button);
        }).SceneObject;
        _finishWaveButtons.Add(button);
    }

    private void Return(SceneObject button)
    {
        _finishWaveButtons.Remove(button);
        button.SetActive(false);
        EngineObject.Destroy(button);
    }
}
