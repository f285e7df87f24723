/*
 * Plays parts of the battle interface without a battle behind them. HudScene supplies what the
 * scenes have in common: a query that gives canned answers, a camera for flying texts, the
 * assembled interface and a grid of step buttons. Each scene builds its screen in Show, keeps a
 * small state such as the current player, turn or time bank, and lets the buttons advance that
 * state and pass it to the interface. Scenes can be opened repeatedly, so Show also resets fields
 * left from the previous opening.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The base of scenes with a part of a battle's interface, without a battle. Buttons in the middle lead through its states.</summary>
internal abstract class HudScene : BaseTest
{
    private const int StepsOrder = 200, Ammo = 3;
    private const float Width = 900, ButtonWidth = 280;

    /// <summary>
    /// Names no tile and a single entity with id 2, which differs from the attacker's id 1 in the
    /// scene of abilities.
    /// </summary>
    private static readonly ValidTargets _targets = new(tile: null, [new Entity((EntityId)2)]);

    /// <summary>
    /// The query reads this at each question, so a scene can change it without building a new
    /// query. While it is false, questions for valid targets are answered with null.
    /// </summary>
    protected bool _hasTarget;

    /// <summary>Answers in place of a battle.</summary>
    protected IVisualBattleQuery VisualBattleQuery => field ??= Answers.Create<IVisualBattleQuery>((question, arguments) => question switch
    {
        nameof(IVisualBattleQuery.GetCurrentAbilityCooldown) => ((IUnitAbility)arguments[1]).CooldownTurns, nameof(IVisualBattleQuery.GetPlayerAmmoFromMachine) => Ammo,
        nameof(IVisualBattleQuery.HasValidTargetForAbility) => _hasTarget,
        nameof(IVisualBattleQuery.GetValidTargets) or nameof(IVisualBattleQuery.GetAllValidTargetsFromAllPossibleMovementTiles) when _hasTarget => _targets,
        _ => null,
    });

    /// <summary>
    /// The order matters: flying texts need their camera, and the ability ring gets the selected
    /// unit after the interface knows the battle and its query. Without a selected unit the ring
    /// starts with null.
    /// </summary>
    protected KalnGameHud ShowHud(IEntity? selected = null)
    {
        SetupFlyouts();
        var hud = Layer("Hud").Add<KalnGameHud>();
        hud.Init(new() { FlyoutManager = _flyoutManager }, _flyoutManager, GetSettings(), TestDouble.New<TestFeatureUnlocker>().Object);
        // Property getters arrive under their method name, hence the prefix "get_". Questions
        // other than the one for the options get null.
        hud.SetupBattle(Answers.Create<IGameModeSource>((question, _) => question == "get_" + nameof(IGameModeSource.Options) ? new GameModeOptions() : null), new(), new(), new());
        hud.SetVisualBattleQuery(VisualBattleQuery);
        hud.InitAbilitySelectionHud(new() { SelectedUnit = selected });
        hud.Show();
        // The status would need a battle, as it shows the round and the units.
        hud._status.SceneObject.SetActive(false);
        return hud;
    }

    /// <returns>The camera that gives the places of flying texts on the board.</returns>
    protected Camera SetupFlyouts()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Transform.Position, camera.Orthographic) = (new(0, 0, -10), true);
        _flyoutManager.SetupBattle(camera);
        return camera;
    }

    /// <summary>Adds buttons with English texts, for developers.</summary>
    protected static ColumnLayout Offer(params ReadOnlySpan<(string Name, Action OnTap)> steps)
    {
        var place = At(Stack(Layer("Steps", StepsOrder)), Align.MiddleCenter, 0, 0, Width, 0);
        // The place starts with height 0 and grows with its buttons, so steps can be added later.
        place.SceneObject.Add<FitContent>().Height = true;
        var grid = Grid(place, ButtonWidth, 12);
        foreach (var (name, onTap) in steps) Step(name, grid, onTap);
        // Returned so that a scene can add further buttons through Step, even if it offered none
        // here.
        return grid;
    }

    protected static Button Step(string name, EngineObject grid, Action onTap)
    {
        var button = Act("", "button", grid, onTap);
        (button.SceneObject.Name, WordsOf(button).Wrap, WordsOf(button).Text) = (name, true, name);
        return button;
    }

    /// <summary>
    /// Inactive children are searched too, so the label is found while its button is hidden. A
    /// button without a label would throw.
    /// </summary>
    protected static TextLabel WordsOf(Button button) => button.GetInChildren<TextLabel>(inactive: true)[0];
}

/// <summary>Shows the ring of abilities: usable ones, some without a target, and others that are blocked, cooling down or too expensive.</summary>
internal sealed class AbilitySelectionHudScene : HudScene
{
    private const int MostPiercing = 100, MostExtraPiercing = 25;

    private static readonly UnitAbility _firstAbility = Active(ActiveAbilityType.NormalAttack, TargetingOptions.KalnNormalAttackOptions);

    /// <summary>
    /// Created once and kept between openings, which is why Show checks for the weapon before
    /// adding it.
    /// </summary>
    private readonly Entity _attacker = new((EntityId)1);
    private KalnAbilitySelectionHud _abilitySelectionHud = null!;
    private DamageProfileType _damageProfileType;

    public override string Name => "ability_selection_hud_test";

    protected override void Show(GallerySheet sheet)
    {
        // The attacker needs a weapon, on which the ring's advice depends.
        if (!_attacker.HasComponent<WeaponsComponent>()) _attacker.AddComponent(new WeaponsComponent());
        _abilitySelectionHud = ShowHud(_attacker)._abilitySelectionHud;
        // The sprite callback reads the damage profile when it is called, not now, so each test
        // can set another profile without a new Init.
        _abilitySelectionHud.Init(
            (_, _) => KalnVisuals.NormalAttackSprite(_damageProfileType), (_, _) => (int)(Rng.Value() * MostPiercing), (_, _) => (int)(Rng.Value() * MostExtraPiercing), AbilityTappedCallback,
            VisualBattleQuery, _flyoutManager);
        Offer(
            ("Test1", Test1), ("Test2", () => Show(true, DamageProfileType.Flame, _firstAbility, Passive(TriggeredAbilityType.HawkEye))),
            ("Test3", () => Show(true, DamageProfileType.Particle, _firstAbility, Active(ActiveAbilityType.Heal, TargetingOptions.NormalHealingOptions), ForHonor(false), Passive(TriggeredAbilityType.RaiseSkeletons))),
            ("Test4", () => Show(false, DamageProfileType.Blast, _firstAbility, Lightning(), ForHonor(true), Passive(TriggeredAbilityType.RaiseSkeletons))),
            ("Test5", () =>
            {
                // A fresh ability for each tap, as the block stays on the object. Blocking the
                // shared first ability would show up in the other tests.
                var blocked = Lightning();
                blocked.Block(EffectType.Taunted_CantUseAbility);
                Show(true, DamageProfileType.Acid, _firstAbility, blocked);
            }),
            ("TestMachineOfWar", () => Show(true, _damageProfileType, Lightning(1))), ("TestMachineOfWarCooldown", () => Show(true, _damageProfileType, Lightning(1, 1))),
            ("TestNotEnoughAmmo", () => Show(true, _damageProfileType, Lightning(6))));
        Test1();
    }

    private void Test1() => Show(true, DamageProfileType.Chain, _firstAbility, Lightning(), Passive(TriggeredAbilityType.HawkEye));

    /// <summary>
    /// Target and profile are stored first, because the ring asks for them through the query and
    /// the sprite callback.
    /// </summary>
    private void Show(bool hasTarget, DamageProfileType damageProfileType, params List<IUnitAbility> abilities)
    {
        (_hasTarget, _damageProfileType) = (hasTarget, damageProfileType);
        // Passive abilities have no active part and are skipped.
        foreach (var ability in abilities) ability.ActiveAbility?.UpdateUsage(true);
        // The ring is hidden first, or it would take the abilities for those of the same unit.
        _abilitySelectionHud.SceneObject.SetActive(false);
        _abilitySelectionHud.Show(_attacker, null, abilities, selectFirstAbility: true);
    }

    /// <summary>
    /// Decides what a tap on an ability does. A blocked one explains itself, whatever its state. A
    /// normal one is selected; a confirmable one is passed on again if there is a target, and
    /// otherwise shows a broken targeting rule. Other states ignore the tap.
    /// </summary>
    private void AbilityTappedCallback(IUnitAbility ability, KalnAbilitySelectionHud.AbilityState abilityState)
    {
        if (ability.IsBlocked) _abilitySelectionHud.ShowBlocked(ability);
        else if (abilityState == KalnAbilitySelectionHud.AbilityState.Normal || abilityState == KalnAbilitySelectionHud.AbilityState.Confirmable && _hasTarget)
            _abilitySelectionHud.SelectIfPossible(ability);
        else if (abilityState == KalnAbilitySelectionHud.AbilityState.Confirmable) _abilitySelectionHud.ShowInvalid(ability, new GenericBrokenTargetingRule(TargetingRule.CasterHasNotMoved));
    }

    /// <summary>
    /// Without ammo the ability has no cost in ammunition. The cooldown serves twice, as the length
    /// given to the ability and as the turns still to wait, so a cooldown of 1 shows an ability
    /// that isn't ready.
    /// </summary>
    private static UnitAbility Active(ActiveAbilityType type, TargetingOptions options, int? ammo = null, int cooldown = 0)
    {
        UnitAbility ability = new(type, options, new(1), new(), cooldown, ammo);
        // The cooldown is set here, as there is no battle to count the turns.
        ability.ActiveAbility!.UpdateCooldown(cooldown);
        return ability;
    }

    private static UnitAbility Passive(TriggeredAbilityType type) => new(type, new(1), new(), null);
    /// <summary>
    /// The query reports 3 ammunition. Lightning(1) is therefore affordable, while Lightning(6)
    /// shows the case of too little.
    /// </summary>
    private static UnitAbility Lightning(int? ammo = null, int cooldown = 0) => Active(ActiveAbilityType.ChainLightning, TargetingOptions.KalnNormalAttackOptions, ammo, cooldown);

    private static UnitAbility ForHonor(bool isSelfCasting) =>
        Active(ActiveAbilityType.ForHonor, new(isSelfCasting, TargetingRange.CustomRange(1), RangedBool.False, TargetingRule.AddCaster));
}

/// <summary>Shows how the turn goes from the player to an enemy, then to an ally.</summary>
internal sealed class BattleHudScene : HudScene
{
    private const int MaxFixedArmor = 50, Players = 3, Ally = 2;

    /// <summary>
    /// Indexed by player: 0 is the person, 1 the enemy and 2 the ally. It starts at zero for all
    /// three.
    /// </summary>
    private readonly int[] _turnsByPlayer = new int[Players];
    private KalnGameHud _hud = null!;
    private MatchView _match = null!;
    private int _currentPlayerId;

    public override string Name => "battle_HUD_test";

    protected override void Show(GallerySheet sheet)
    {
        _hud = ShowHud();
        _match = new(MaxFixedArmor);
        Array.Clear(_turnsByPlayer);
        _currentPlayerId = 0;
        Offer(("ChangeTurn", ChangeTurn));
        UpdateHud();
    }

    private void ChangeTurn()
    {
        // The turn goes 0, 1, 2 and back to 0. The count rises before the interface is updated, so
        // the opening turn of player 0 is the one with number 0; after three taps each player
        // stands at 1.
        _currentPlayerId = (_currentPlayerId + 1) % Players;
        _turnsByPlayer[_currentPlayerId]++;
        UpdateHud();
    }

    private void UpdateHud()
    {
        var isPerson = _currentPlayerId == 0;
        _match.SetCurrentPlayer((EntityId)_currentPlayerId, _turnsByPlayer[_currentPlayerId], isPerson, isCurrentPlayerEnvironment: false, isCurrentPlayerAlliedToHumanPlayer: _currentPlayerId == Ally);
        // The first turn of each player is not announced, so that it is soon over here.
        _hud.PrepareTurn(_match, isFirstTurn: _turnsByPlayer[_currentPlayerId] == 0, () => { });
        // The turn starts right after its preparation, without waiting for the callback, which
        // does nothing here.
        _hud.StartTurn(_match, () => { }, 0);
    }
}

/// <summary>Shows texts that fly up from the place of a tap.</summary>
internal sealed class FlyoutManagerScene : HudScene
{
    private const int MostDamage = 149;
    private const float Distance = 4;

    private Camera _camera = null!;

    public override string Name => "battle_flyout_manager_test";

    protected override void Show(GallerySheet sheet)
    {
        var flyouts = _flyoutManager;
        _camera = SetupFlyouts();
        // The places are computed inside the lambdas, at the moment of the tap. Computed out here,
        // the texts would keep rising from where the pointer was when the scene opened.
        Offer(
            ("OnOutOfRangeTap", () => flyouts.ShowOutOfRange(At())), ("OnNoActionsLeftTap", () => flyouts.ShowNoActionsLeft(At())), ("OnEnemyTurnTap", () => flyouts.ShowEnemyTurn(At())),
            ("OnHealthAndArmourDamageTap", () => flyouts.ShowHpAndArmorAndShieldChange(Damage(), Damage(), Damage(), At(), IsEven(), wasEvaded: false, wasWoundedBeforeHeal: true, IsEven() ? DamageType.Magical : DamageType.Physical)),
            ("OnHealthDamageTap", () => flyouts.ShowHpAndArmorAndShieldChange(Damage(), 0, 0, At(), IsEven(), wasEvaded: false, wasWoundedBeforeHeal: false, null)),
            ("OnGenericMessageTap", () => flyouts.ShowGenericMessage("", At())));
    }

    /// <summary>
    /// The first finger counts before the pointer, so it works with touch and mouse. The pattern
    /// "is var" matches everything and just names the ray, whose point at distance 4 is returned.
    /// </summary>
    private Vector3 At() => _camera.ScreenRay(Devices.Fingers is [var finger, ..] ? finger.Position : Devices.Pointer) is var ray ? ray.Origin + ray.Direction * Distance : default;
    private static int Damage() => Rng.Range(1, MostDamage + 1);
    private static bool IsEven() => Rng.Range(0, 2) == 0;
}

/// <summary>Shows ten turns with six waves, step by step.</summary>
internal sealed class WavesProgressHudScene : HudScene
{
    /// <summary>
    /// The values matter: the next state is the current one plus 1, modulo 3, so they must stay
    /// consecutive from 0 in the order of play.
    /// </summary>
    private enum State { StartEnemyTurn = 0, SpawnEnemies = 1, StartPlayerTurn = 2 }

    /// <summary>
    /// Turns in which a wave appears, in rising order. The number of a wave is its position plus 1:
    /// turn 6 is at position 3, so it brings wave 4.
    /// </summary>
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
        // This label must exist before HandleOnShowTapped runs, as that ends by writing the name
        // of the next step onto it.
        _changeTurnButtonText = WordsOf(Step("Next turn", _steps, HandleOnNextTurnTapped));
        // Buttons from an earlier opening are forgotten here, so that the following call doesn't
        // try to remove them.
        _finishWaveButtons.Clear();
        HandleOnShowTapped();
    }

    private void HandleOnShowTapped()
    {
        // Return takes the button out of the list, so the loop runs over a copy; changing the list
        // while going through it would throw.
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
                // Turn 2 has no wave: the state jumps on to SpawnEnemies without telling the
                // interface, and the next tap leads to the player's turn. After turn 10 the turns
                // go on in this way, without waves.
                _hud.HandleNewEnemyTurnStarted(++_turn);
                // No enemies appear in this turn, so that step is skipped.
                if (!_spawnTurns.Contains(_turn)) _state = State.SpawnEnemies;
                break;
        }
        RefreshButtons();
    }

    private void RefreshButtons()
    {
        _changeTurnButtonText.Text = _state switch { State.StartEnemyTurn => "Start spawning enemies", State.SpawnEnemies => "Change to player turn", _ => "Change to enemy turn" };
        // Just the start of an enemy turn with a wave gets past this line, so a wave receives one
        // finishing button. Buttons of earlier waves stay until tapped, and waves can be finished
        // late or out of order.
        if (_state != State.StartEnemyTurn) return;
        // Copies for the lambda: by the time its button is tapped, _turn may have moved on.
        var (turn, wave) = (_turn, _spawnTurns.IndexOf(_turn) + 1);
        // Declared before the lambda, which removes the very button it belongs to. The value is
        // set before anybody can tap.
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

/// <summary>Shows the bar above a unit, from an unhurt enemy to one of the player's heroes who will hardly survive the next hit.</summary>
internal sealed class UnitHudScene : HudScene
{
    private const float Pause = 2, Height = 5;

    private KalnUnitHud _unitHud = null!;
    private TextLabel _otherUnitDealingDamageText = null!;
    private readonly List<Routine> _walks = [];

    public override string Name => "unit_HUD_test";

    protected override void Show(GallerySheet sheet)
    {
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Transform.Position, camera.Orthographic, camera.Size) = (new(0, 0, -10), true, Height);
        var bars = new Menu<KalnUnitHudsContainer>(container => container.Init(_widgetPool)).Get()!;
        _unitHud = bars.GetNewUnitHud(0);
        // The unit stands above the buttons.
        var unit = new SceneObject("Unit").Transform;
        unit.Position = new(0, Height / 2, 0);
        _unitHud.Init(camera, unit);
        _unitHud.InitNumMembers(1);
        _otherUnitDealingDamageText = At(Text("Somebody else strikes first", "heading.center", sheet.Body), Align.UpperCenter, 0, -60, 900, 80);
        _walks.Clear();
        Offer(("Interrupt", Interrupt), ("Rerun", Rerun));
        Rerun();
    }

    /// <summary>
    /// Stops each walk started since the last interruption, which may be several after repeated
    /// taps on Rerun. The bar stays as the last step left it.
    /// </summary>
    private void Interrupt()
    {
        foreach (var walk in _walks) _unitHud.Stop(walk);
        _walks.Clear();
    }

    /// <summary>Runs the steps again. A second tap runs them twice at the same time.</summary>
    private void Rerun() => _walks.Add(_unitHud.Run(Walk()));

    /// <summary>
    /// Runs a step, then waits two seconds. The first step is empty, which leaves the bar as it was
    /// for one pause; nine steps take about 18 seconds.
    /// </summary>
    private IEnumerator Walk()
    {
        // A walk interrupted near its end leaves this text visible, so a new one hides it first.
        _otherUnitDealingDamageText.SceneObject.SetActive(false);
        foreach (var step in (Action[])
        [
            () => { }, () => _unitHud.InitHealth(240, isFriend: false), () => Begin(240, isFriend: false),
            () =>
            {
                Begin(40, isFriend: true);
                _unitHud.InitShield(0);
            },
            () => _unitHud.ShowPrediction(CreateDamagePrediction((40, 20), new(10, 20), new(10, 15), DamageType.Physical)), _unitHud.HidePrediction,
            () =>
            {
                // The hit of 8 to 10 exceeds the 5 health left. The following step then lowers the
                // health to 1 while this prediction is still shown.
                _unitHud.ShowPrediction(CreateDamagePrediction((5, 0), new(8, 10), default, DamageType.Magical, DamageModifierSource.Class, DamageModifierSource.Elevation));
                _otherUnitDealingDamageText.SceneObject.SetActive(true);
            },
            () => _unitHud.ChangeRemainingHealth(1),
            () =>
            {
                _otherUnitDealingDamageText.SceneObject.SetActive(false);
                _unitHud.HidePrediction();
            },
        ])
        {
            step();
            yield return new WaitSeconds(Pause);
        }
    }

    private void Begin(int health, bool isFriend)
    {
        _unitHud.InitHealth(health, isFriend);
        _unitHud.InitFixedArmor(50, 100);
    }

    /// <summary>
    /// The total adds the ends of both ranges: health 10 to 20 and armor 10 to 15 give 20 to 35.
    /// With the default armor range the total equals the health damage, 8 to 10. No blocking
    /// scenarios are offered, and the default scenario carries the same two ranges.
    /// </summary>
    private static DamagePredictionResult CreateDamagePrediction((int Health, int Armor) now, MinMaxDamage health, MinMaxDamage armor, DamageType damageType, params DamageModifierSource[] bonuses) => new()
    {
        CurrentHealth = now.Health, CurrentArmor = now.Armor, DamageType = damageType, DefaultScenario = new(100, new(health, armor, default)), BlockScenarios = [],
        AccurateHealthDamage = health, AccurateArmorDamage = armor, TotalDamage = new(health.Min + armor.Min, health.Max + armor.Max), Modifiers = [.. bonuses.Select(it => new DamageBonus { ModifierSourceType = it })],
    };
}

/// <summary>There is no battle that could be paused.</summary>
public class ActionsWithoutPause : TestStateMachineActions
{
    public void ShowPauseMenu() { }
}

/// <summary>Shows the interface of a live match without the match: its turns, clocks and points.</summary>
internal sealed class SyncPvpBattleHudScene : HudScene
{
    private const int TurnTimeInMs = 5_000, TimeBankInMs = 30_000;

    private SyncPvpBattleHud _hud = null!;
    private TestSynchronousRunner _runner = null!;
    private SceneObject _start = null!;
    private SceneObject[] _inMatch = [];
    /// <summary>
    /// Null while no match is running. That blocks scoring and lets the player have the first turn
    /// of the next match.
    /// </summary>
    private TurnTimerModel? _turn;
    private int _bankOfPlayer, _bankOfEnemy, _pointsOfPlayer, _pointsOfEnemy;

    public override string Name => "sync_pvp_battle_hud_test";

    protected override void Show(GallerySheet sheet)
    {
        _hud = InitScreen<SyncPvpBattleHud>();
        _hud.Init(SoundPlayer.Instance);
        _runner = TestDouble.New<TestSynchronousRunner>(it => it.OnConnectionChanged = _hud.UpdateConnectivity);
        _hud.Setup(_runner.Object, TestDouble.New<ActionsWithoutPause>().Object);
        // The grid starts empty, because the objects of the buttons are needed to switch them on
        // and off later.
        var steps = Offer();
        _start = Step("Start match", steps, StartMatch).SceneObject;
        _inMatch = [.. new (string, Action)[] { ("End turn", StartNextTurn), ("Score a point", () => Score(1)), ("Lose a point", () => Score(-1)), ("End match", EndMatch) }
            .Select(it => Step(it.Item1, steps, it.Item2).SceneObject)];
        // Also brings the scene into its first state, with full time banks, no points and just the
        // start button.
        EndMatch();
    }

    private void StartMatch()
    {
        ShowSteps(isInMatch: true);
        _runner.OnConnectionChanged?.Invoke(true);
        StartNextTurn();
    }

    /// <summary>Starts the next turn. Each player keeps the rest of the time bank.</summary>
    private void StartNextTurn()
    {
        // Saves what is left in the bank of whoever is finishing. Before the first turn there is
        // no timer, and both banks keep their 30 seconds.
        if (_turn is { isMe: true } own) _bankOfPlayer = (int)own.GetBankTimeRemaining();
        else if (_turn is { } other) _bankOfEnemy = (int)other.GetBankTimeRemaining();
        // True after an enemy turn and also when there was none yet, so the player begins and the
        // turns alternate.
        var isMe = _turn is not { isMe: true };
        TurnTimerModel next = new(isMe, TurnTimeInMs, TimeBankInMs, isMe ? _bankOfPlayer : _bankOfEnemy, KalnCore.TimeManager.Steady.UtcNow);
        _turn = next;
        _runner.OnTurnStart?.Invoke(next);
    }

    /// <summary>
    /// The point goes to whoever has the turn. Each update names that side's own points first and
    /// the other's second, so the arguments swap places between the two calls.
    /// </summary>
    private void Score(int delta)
    {
        if (_turn is { isMe: true }) _hud.UpdateFriendlyVictoryPoints(_pointsOfPlayer += delta, _pointsOfEnemy);
        else if (_turn != null) _hud.UpdateEnemyVictoryPoints(_pointsOfEnemy += delta, _pointsOfPlayer);
    }

    /// <summary>
    /// Sets the interface up again and shows it with fresh names and avatars, then clears turn,
    /// banks and points. The timer must become null, or the next match would take over the rest of
    /// its bank.
    /// </summary>
    private void EndMatch()
    {
        _hud.Hide();
        _hud.Setup(_runner.Object, TestDouble.New<ActionsWithoutPause>().Object);
        _hud.Show("Aldery", SomeRandomAvatar(), "Morwen", SomeRandomAvatar(), TimeBankInMs, TurnTimeInMs, SyncPvpRuleSet.Boosts, "0dc29f29dg39", "", "");
        _hud.UpdateConnectivity(true);
        (_bankOfPlayer, _bankOfEnemy, _turn, _pointsOfPlayer, _pointsOfEnemy) = (TimeBankInMs, TimeBankInMs, null, 0, 0);
        ShowSteps(isInMatch: false);
    }

    private void ShowSteps(bool isInMatch)
    {
        // The start button and the buttons of a match exclude each other, so no turn can be ended
        // from the buttons before a match has started.
        _start.SetActive(!isInMatch);
        foreach (var step in _inMatch) step.SetActive(isInMatch);
    }
}
