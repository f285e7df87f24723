/*
 * Checks the code that judges messages and records battles: validator, interceptor, combat logger
 * and state text. The constructor puts one unit of each player on a small board and stubs the
 * battle queries, so reachable tiles and broken targeting rules are decided here. Tests then
 * change the board state or _brokenRule between calls and compare the answers. xUnit builds a new
 * instance for each test, so such changes do not leak into the next one.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class MessageChecksTests
{
    private readonly QueryBoard _board = new("000", "000", "000");
    private readonly Fake<IBattleQuery> _query = Fake<IBattleQuery>.New();
    private readonly Fake<IActiveAbility> _ability = Fake<IActiveAbility>.New();
    private readonly IEntity _unit, _enemy;
    /// <summary>
    /// Read by the GetInvalidTargetReason stub at call time, so assigning it in the middle of a
    /// test changes the answer for the messages judged afterwards.
    /// </summary>
    private TargetingRule _brokenRule = TargetingRule.None;

    public MessageChecksTests()
    {
        _unit = _board.Unit(_board.Human, "00");
        _enemy = _board.Unit(_board.Computer, "22");
        // The attack has to be in the component to be usable; Heal is not added here, and that is
        // what the AbilityCanNotBeUsed case relies on.
        _unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.NormalAttack, new(1));
        _ability.On(nameof(IActiveAbility.GetActualTarget), args => args[1]);
        // Tile (0, 1) is the sole one reported as reachable, which makes a move to (2, 1)
        // Unreachable.
        _query.On(nameof(IBattleQuery.GetActiveAbilityImpl), _ => _ability.Object)
            .On(nameof(IBattleQuery.IsInMovementRange), args => args[1] == _board[0, 1])
            .On(nameof(IBattleQuery.GetSpawnPointsForPlayer), _ => new List<SpawnPointConfiguration> { new() })
            .On(nameof(IBattleQuery.GetInvalidTargetReason), _ => _brokenRule.GenericBrokenTargetingRule());
    }

    private ActiveAbilityMessage Attack(IEntity caster, ActiveAbilityType type = ActiveAbilityType.NormalAttack) => new(caster.Id, _enemy.Id, type, false);

    [Fact]
    public void FindsMessagesThatNoUnchangedGameSends()
    {
        var validator = new MessageValidator(_board.State, _query.Object);
        void Judge(IInputMessage message) => validator.Listen(message, _board.State, null);

        // These five must pass. The move to (0, 0) does so although the stub does not call that
        // tile reachable, and a kill is accepted inside an AiContainerMessage but counts as Cheat
        // inside an ExternalPlayerMessage further down.
        Judge(new MoveUnitMessage(_unit.Id, [new(0, 1)], false));
        Judge(new MoveUnitMessage(_unit.Id, [new(0, 0)], false));
        Judge(Attack(_unit));
        Judge(new ExternalPlayerMessage(new EndTurnMessage()));
        Judge(new AiContainerMessage(new KillUnitMessage(_unit.Id, 1)));
        Assert.Empty(validator.GetInvalidMessages());

        // From here the order matters: the expected reasons are listed in the order in which the
        // messages are judged.
        Judge(new MoveUnitMessage(_unit.Id, [new(2, 1)], false));
        Judge(new MoveUnitMessage(_enemy.Id, [new(2, 1)], false));
        // A player's id belongs to an entity that is no unit, so it is reported like an unknown
        // one.
        Judge(new MoveUnitMessage(_board.Human.Id, [], false));
        // The empty path ends in the reason Exception: a failure while judging becomes an entry
        // and does not reach the caller.
        Judge(new ExternalPlayerMessage(new MoveUnitMessage(_unit.Id, [], false)));
        Judge(Attack(_unit, ActiveAbilityType.Heal));
        _brokenRule = TargetingRule.TargetIsInRange;
        Judge(Attack(_unit));
        Judge(new ExternalPlayerMessage(new KillUnitMessage(_unit.Id, 1)));
        Judge(new AddUnitMessage("u", (PlayerId)1, 0, 0));
        Judge(new StartBattleMessage());
        _board.State.GetMatchTurn().SetCurrentPlayer(_board.Computer.Id);
        Judge(new EndTurnMessage());
        // In the Setup stage adding a unit is allowed, so the last two messages leave no entry.
        _board.State.GetMatch().Stage = MatchStage.Setup;
        Judge(new AddUnitMessage("u", (PlayerId)1, 0, 0));
        Judge(new AddTileEffectMessage());

        Assert.Equal(
            ["Unreachable", "UnitOfInactivePlayer", "UnitDoesNotExist", "Exception", "AbilityCanNotBeUsed", "InvalidTarget", "Cheat",
                "AddUnitAfterMatchStart", "StartMatchAfterMatchStart", "SkipEnemyTurn"],
            validator.GetInvalidMessages().Select(message => message.Reason.Type.ToString()));
        // The entry holds the inner message and not the ExternalPlayerMessage around it.
        Assert.IsType<MoveUnitMessage>(validator.GetInvalidMessages()[3].Message);
        // Index counts accepted messages too: the five good ones take 0 to 4, so the ten bad ones
        // get 5 to 14.
        Assert.Equal(Enumerable.Range(5, 10), validator.GetInvalidMessages().Select(message => message.Index));
        Assert.Equal("Invalid #14: SkipEnemyTurn, PlayerId(2)\n EndTurnMessage()", validator.GetInvalidMessages()[^1].ToString());
    }

    [Fact]
    public void RejectsAbilitiesThatCanNoLongerBeCarriedOut()
    {
        var interceptor = new InputInterceptor(_board.State, _query.Object);
        // True means that the message is to be stopped. The ability is judged inside its container
        // as well.
        Assert.False(interceptor.Intercept(new AiContainerMessage(Attack(_unit)), _board.State));
        _brokenRule = TargetingRule.TargetIsInRange;
        Assert.True(interceptor.Intercept(new AiContainerMessage(Attack(_unit)), _board.State));
        Assert.False(interceptor.Intercept(new EndTurnMessage(), _board.State));
        // The rule is reset first, so that the finished turn alone causes the next rejection.
        _brokenRule = TargetingRule.None;
        _unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.TurnFinished);
        Assert.True(interceptor.Intercept(Attack(_unit), _board.State));
        Assert.True(interceptor.Intercept(new ActiveAbilityMessage((EntityId)999, _enemy.Id, ActiveAbilityType.NormalAttack, false), _board.State));
    }

    [Fact]
    public void AnActionHoldsAllThatItsAbilitySetsOff()
    {
        var log = new BattleCombatLogger(_board.State);
        // Starts at -1, so the 0 expected below proves that the callback ran, and that it ran
        // before the action was in the list.
        int known = -1;
        log.NotifyAction = _ => known = log.GetActions().Count;
        // A group whose entity is a player leaves no action behind, as the single action at the
        // end shows.
        log.StartGroup(GroupType.Ability_Power, _board.Human.Id, "not of a unit", null);
        log.Action(StepType.Info, EntityId.NO_ENTITY, []);
        log.FinishGroup();
        log.StartGroup(GroupType.User_UseAbility, _enemy.Id, "Attack", EntityId.NO_ENTITY);
        log.StartGroup(GroupType.Ability_Power, _unit.Id, "Answer", null);
        log.Action(StepType.UnitDamaged, _enemy.Id, []);
        log.FinishGroup();
        // The inner group is closed but the outer one is not, so nothing is handed out yet.
        Assert.Empty(log.GetActions());
        log.FinishGroup();
        var action = Assert.Single(log.GetActions());
        Assert.Equal(0, known);
        // NO_ENTITY as target becomes null, and the one combat step is the damage from the nested
        // group.
        Assert.Equal(("Attack", 1, null, 1), (action.SourceId, action.Team, action.Target, action.CombatSteps.Count));
    }

    [Fact]
    public void EqualBattlesGiveEqualTexts()
    {
        string before = MatchStateJson.Write(_board.State);
        Assert.Equal(before, MatchStateJson.Write(_board.State.Copy()));
        _board.State.GetMatchTurn().SetTempChangeToPlayer(_board.Computer.Id);
        Assert.NotEqual(before, MatchStateJson.Write(_board.State));
        // Ending the temporary turn must restore the very same text, so no trace of it may stay in
        // the state.
        _board.State.GetMatchTurn().ResetTempPlayerTurn();
        Assert.Equal(before, MatchStateJson.Write(_board.State));
        _unit.GetComponent<OwnerComponent>().Override(_board.Computer.Id);
        Assert.NotEqual(before, MatchStateJson.Write(_board.State));
    }
}
