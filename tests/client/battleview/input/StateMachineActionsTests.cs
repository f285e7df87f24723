/*
 * Drives a real battle through the touch state machine and checks what comes of it, with fakes
 * only for the HUD, views, flyouts, mode source and time. The constructor wires battle, query,
 * actions and state machine around one shared match view, then shows the first turn. From there a
 * test either taps through the state machine, calls the actions directly, or asks a query. xUnit
 * builds a new instance per test case, so changes to the battle do not leak from one case to the
 * next.
 */
using Engine;
using KalnBattle;
using KalnBattle.Tests;

namespace KalnClient.Tests;

/// <summary>Touches all the way into the battle, with the HUD and the views standing aside.</summary>
public sealed class StateMachineActionsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly Battle _battle = new();
    private readonly MatchView _match = new(0);
    private readonly Fake<IKalnGameHud> _hud = Fake<IKalnGameHud>.New();
    private readonly Fake<IFlyoutManager> _flyouts = Fake<IFlyoutManager>.New();
    private readonly StateMachineActions _actions;
    private readonly UnitSelectionFsm _fsm;
    /// <summary>
    /// The order matters, as tests pick pieces by index: 0 and 1 are yours, 2 and 3 the foe's.
    /// Pieces 0 and 2 start on neighbouring tiles, (4, 2) and (4, 3).
    /// </summary>
    private readonly Piece[] _pieces;

    public StateMachineActionsTests()
    {
        _pieces = [_battle.Add(Battle.You, 4, 2), _battle.Add(Battle.You, 1, 1), _battle.Add(Battle.Foe, 4, 3), _battle.Add(Battle.Foe, 7, 2)];
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.PowerUp_Healing, new AbilityConfiguration(AbilityConstantType.HealPercentage, "50"));
        // This only defines the find; the test that needs one places it on the board after the
        // start.
        _battle.Define("Find", unit => (unit.Traits, unit.PassiveAbilities, unit.Weapons) = ([UnitTrait.Steppable], [TriggeredAbilityType.PowerUp_Healing], [])).Start();
        var views = Fake<IKalnGameViews>.New().On("HasUnitView", _ => true).On("get_FirstPlayerEntityIdOfHumanOnThisDevice", _ => _battle.Player(Battle.You).Id)
            .On("get_PlayerEntityIdsOfHumansOnThisDevice", _ => (EntityId[])[_battle.Player(Battle.You).Id])
            .On("GetAllUnitViews", _ => Array.Empty<UnitView>()).On("GetAllMachineViews", _ => Array.Empty<MachineView>());
        var (source, selection) = (Fake<IGameModeSource>.New().On("get_IsDangerZoneAllowed", _ => true).On("get_Options", _ => new GameModeOptions()).Object, new BoardSelection());
        VisualBattleQuery query = new(_battle.Runner.BattleQuery, _battle.State, new(), _match, null!, _battle.Configuration, source, 10, null!, false);
        query.SetBoardSelection(selection);
        query.SetKalnGameViews(views.Object);
        _actions = new(
            _hud.Object, views.Object, query, _battle.State, _battle.Runner, new SceneObject("Camera").Add<CameraMovement>(), selection, _match, _battle.Configuration, null, null, null!,
            _flyouts.Object, new(null!, null!, null!), source, null!, new(), null!);
        _fsm = new(_actions, _battle.State, query, Fake<ITimeQuery>.New().Object, new TouchInformation(30, 1), null!, source, null!);
        // Must come last, since it needs both the started battle and the finished state machine.
        ShowTurn();
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void TwoTapsAttackInTheBattle() => Attack();

    private void Attack()
    {
        // Compared with the earlier value and not with zero, because the wild test attacks again
        // when the target may already be hurt.
        var before = _pieces[2].Entity.GetStat(StatType.Health, StatPart.Missing);
        Tap(_pieces[0].Entity);
        Tap(_pieces[2].Entity);
        Assert.True(_pieces[2].Entity.GetStat(StatType.Health, StatPart.Missing) > before);
        Assert.True(_pieces[0].Entity.DidAttack());
    }

    /// <summary>Healing also takes away what burns or poisons.</summary>
    [Theory, InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void AHealingFindIsOfUseToWhoeverIsHurtOrPoisoned(bool isHurt, bool isPoisoned)
    {
        _battle.Add("Find", Battle.Environment, 4, 1);
        if (isHurt) _battle.Strike(_pieces[2], _pieces[0], 5);
        // The id goes straight into the unit's list, with no effect added to the battle and no
        // health lost, so poison is tested apart from being hurt.
        if (isPoisoned) _pieces[0].Entity.GetComponent<UnitComponent>().NegativeUnitEffects.Add((EntityId)9999);
        _actions.MoveUnit(_pieces[0].Entity, _battle.Tile(4, 1));
        // Single also fails the test if the move shows no power-up flyout, or two.
        Assert.Equal(isHurt || isPoisoned, _flyouts.Calls.Single(call => call.Operation == nameof(IFlyoutManager.ShowPowerUpFlyout)).Arguments[1]);
    }

    [Theory]
    [InlineData(ActiveAbilityType.PlasmaGrenade, false, false), InlineData(ActiveAbilityType.PlasmaGrenade, true, true), InlineData(ActiveAbilityType.Executioner, true, false)]
    [InlineData(ActiveAbilityType.MartialInspiration, false, true), InlineData(ActiveAbilityType.PraxillaImperatives, false, true)]
    public void MostAbilitiesAreForOneUseExceptOfBosses(ActiveAbilityType ability, bool isBoss, bool canBeRepeated)
    {
        _pieces[2].Entity.GetComponent<UnitComponent>().IsBoss = isBoss;
        // A query of its own, because the one from the constructor gets null where this one gets
        // the abilities database.
        VisualBattleQuery query = new(
            _battle.Runner.BattleQuery, _battle.State, new(), _match, null!, _battle.Configuration, Fake<IGameModeSource>.New().Object, 10, _battle.Runner.AbilitiesDatabase, false);
        Assert.Equal(canBeRepeated, query.CanBeRepeated(_pieces[2].Entity.Id, ability));
    }

    [Fact]
    public void WildTouchesNeverStopTheBattle()
    {
        // The fixed seed makes each run repeat the same touches. An extra draw anywhere in the
        // loop shifts all that follow, and with them the state in which the closing attack finds
        // pieces 0 and 2.
        Random dice = new(11);
        for (var i = 0; i < 3000 && !_battle.State.IsMatchFinished(); i++)
        {
            // A third of the draws give nothing, a third a tile, and a third a piece, which
            // becomes nothing once it is dead.
            var thing = dice.Next(3) switch { 0 => null, 1 => _pieces[dice.Next(4)] is { Entity: { } unit } && unit.IsAlive(_battle.State) ? unit : null, _ => _battle.Tile(dice.Next(9), dice.Next(9)) };
            switch (dice.Next(8))
            {
                case 0: _fsm.HandleMouseButtonDownThisFrame(default, thing); break;
                case 1: _fsm.HandleMouseButtonUpThisFrame(default, thing, thing?.GetMainTile(_battle.State)); break;
                case 2: _fsm.HandleMouseButtonHeldDown(new(dice.Next(200), 0, 0), thing); break;
                case 3: _fsm.HandleOnBackButtonPressed(); break;
                // When the guard fails, a 4 falls through to the tap. So a turn ends in about one
                // round of 160, some 19 times in 3000, and half the rounds or nearly so are whole
                // taps.
                case 4 when dice.Next(20) == 0: _actions.EndTurn(); ShowTurn(); break;
                default: Tap(thing); break;
            }
            _actions.ExecuteQueue();
            // Nobody plays the foe here, so his turn is ended at once and yours shown again.
            if (_battle.State.GetCurrentPlayerId() != Battle.You)
            {
                _battle.EndTurn(Battle.Foe);
                ShowTurn();
            }
        }
        Assert.Empty(_battle.Errors);

        // And it still hears who is meant.
        _actions.EndTurn();
        _actions.ExecuteQueue();
        _battle.EndTurn(Battle.Foe);
        ShowTurn();
        Attack();
    }

    private void ShowTurn()
    {
        if (_battle.State.IsMatchFinished()) return;
        // The match view has to know whose turn it is before the state machine starts that turn.
        _match.SetCurrentPlayer(_battle.State.GetCurrentPlayerEntityId(), _battle.State.TurnsStartedByCurrentPlayer(), true, false, true);
        _fsm.StartTurn(isCurrentPlayerHumanControlled: true, useSyncPvpEnemyTurnInputState: false);
    }

    private void Tap(IEntity? entity)
    {
        // Press and release share one position and one entity, so this is no drag. Without an
        // entity the tile is null too.
        _fsm.HandleMouseButtonDownThisFrame(default, entity);
        _fsm.HandleMouseButtonUpThisFrame(default, entity, entity?.GetMainTile(_battle.State));
    }
}
