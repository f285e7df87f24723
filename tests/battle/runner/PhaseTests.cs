/*
 * Runs messages through an InputMessageProcessor on a real MatchState, while the operations are
 * stubs that note their name, subject and current phase. A test normally calls Start, which clears
 * the notes, then applies a message and compares what was called in which phase. To provoke
 * consequences, tests replace single stubs with handlers that add deaths or damage events to the
 * state while the processor is at work. Refusals are read from the captured log.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>The order in which a message and its consequences are carried out.</summary>
public class PhaseTests
{
    private readonly MatchState _state = new();
    private readonly Fake<IOperationProcessor> _operations = Fake<IOperationProcessor>.New();
    private readonly List<string> _warnings = [];
    private readonly InputMessageProcessor _processor;
    private readonly IEntity _unit, _other, _player;

    /// <summary>Operations with the phase that they ran in, without those that end every phase.</summary>
    private IEnumerable<string> Calls => _calls.Where(call => !call.StartsWith("Verify", StringComparison.Ordinal) && !call.StartsWith("EvaluateAbilities", StringComparison.Ordinal));
    /// <summary>
    /// Holds every recorded call in order, as in "KillUnit 4 in ProcessDeaths". Outside a phase the
    /// text ends with "in " and nothing after it, which several tests depend on.
    /// </summary>
    private readonly List<string> _calls = [];

    public PhaseTests()
    {
        _state.Add(Blueprints.Match((EntityId)1));
        _player = Add(Blueprints.Player((EntityId)3));
        _unit = Add(Blueprints.Unit((EntityId)4));
        _other = Add(Blueprints.Unit((EntityId)5));
        _state.GetMatchTurn().SetCurrentPlayer(_player.Id);
        foreach (var unit in new[] { _unit, _other }) unit.GetComponent<HealthComponent>().Initialize(10);

        // Overloads share one name and therefore one stub, hence Distinct. Operations that return
        // a value are not covered by this loop and need a handler that supplies a result.
        foreach (var operation in typeof(IOperationProcessor).GetMethods().Where(method => method.ReturnType == typeof(void)).Select(method => method.Name).Distinct())
            _operations.On(operation, arguments => Record(operation, arguments));
        // Registered apart because it has to answer true as well as be recorded.
        _operations.On("ActiveAbility", arguments => { Record("ActiveAbility", arguments); return true; });
        foreach (var damage in new[] { "DirectDamage", "MachineDamage" })
            _operations.On(damage, arguments => { Record(damage, arguments); return default(OperationResult); });
        var logger = Fake.Of<IKalnLogger>(out var log);
        // The first argument of a log call is the message text; the tests compare it literally.
        log["Log"] = arguments => { _warnings.Add((string)arguments[0]!); return null; };
        _processor = new(_state);
        _processor.Initialize(_operations.Object, new StreamDispatcher(), logger, null!);
    }

    private IEntity Add(IEntity entity)
    {
        _state.Add(entity);
        return entity;
    }

    private object? Record(string operation, object?[] arguments)
    {
        // The last entity among the arguments is taken as the subject, so damage from 4 to 5 is
        // noted as "DirectDamage 5". Without an entity only the operation and the phase are
        // written.
        var subject = arguments.OfType<IEntity>().LastOrDefault();
        _calls.Add($"{operation}{(subject == null ? "" : $" {(int)subject.Id}")} in {_state.GetCurrentPhase()}");
        return null;
    }

    /// <summary>
    /// Brings the battle to the running stage. The stage is set by hand, as the operations only
    /// record their calls, and the calls made by starting are dropped so that tests see only their
    /// own.
    /// </summary>
    private void Start()
    {
        _processor.Apply(new StartBattleMessage());
        _state.GetMatch().Stage = MatchStage.Running;
        _calls.Clear();
    }

    [Fact]
    public void BeforeTheStartNothingFollows()
    {
        // A cheat runs even before the start, but none of the closing checks follow it; _calls is
        // compared unfiltered to show that.
        _processor.Apply(new ResetActiveAbilityMessage(_unit.Id));
        Assert.Equal(["ResetActiveAbility 4 in Cheat"], _calls);
        // Refused with a warning, so the count of calls stays at one.
        _processor.Apply(new EndTurnMessage());
        Assert.Single(_calls);
        Assert.Equal(["Message refused: the battle has not started"], _warnings);
    }

    [Fact]
    public void AStartedBattleDoesNotStartAgain()
    {
        Start();
        _processor.Apply(new StartBattleMessage());
        Assert.Empty(_calls);
        Assert.Equal(["Message refused: the battle has started already"], _warnings);
    }

    [Fact]
    public void EveryPhaseEndsInTheSameOrder()
    {
        Start();
        _processor.Apply(new EndTurnMessage());
        // Compares _calls and not Calls, which would hide these closing steps. The message's own
        // operation comes first, and VerifyUnitsTurnFinished runs both before and after the
        // automatic end of the turn.
        Assert.Equal(
            [
                "FinishAllCurrentPlayerUnitTurns", "EvaluateAbilities", "VerifyMatchEnd", "VerifyCompleteWave", "VerifyNextDrafting",
                "VerifyNextResurrectDrafting", "VerifyUnitsTurnFinished", "VerifyAutomaticTurnEnd", "VerifyUnitsTurnFinished",
            ],
            _calls.Select(call => call.Split(' ')[0]));
        // The recorded text holds no plain values, so the arguments are taken from the fake
        // itself.
        Assert.Equal([false, true], _operations.Calls.Last(call => call.Operation == "VerifyAutomaticTurnEnd").Arguments);
    }

    [Fact]
    public void DeathsThatADeathCausesComeAfterTheFirstOnes()
    {
        Start();
        var third = Add(Blueprints.Unit((EntityId)6));
        var dead = Add(Blueprints.Unit((EntityId)7));
        // Already in the pool of dead units, so its second death must not lead to another
        // KillUnit.
        _state.AddToPools(dead, EntityPool.DeadUnits);
        // Adds three deaths at once, 4, 7 and 5. This handler does not call Record, which is why
        // DealDamage is missing from the expected calls.
        _operations.On("DealDamage", _ =>
        {
            foreach (var unit in new[] { _unit, dead, _other }) _state.AddDeath(null, unit, null);
            return default(OperationResult);
        });
        // Takes the place of the recording stub and so has to call Record itself. Unit 6 dies
        // while the death of 4 is being handled and must wait until 5, which was already queued,
        // is done.
        _operations.On("KillUnit", arguments =>
        {
            if (arguments[1] == _unit) _state.AddDeath(null, third, null);
            return Record("KillUnit", arguments);
        });
        _processor.Apply(new KillUnitMessage(_unit.Id, 1));
        Assert.Equal(
            ["StartAttack 4 in Cheat", "FinishAttack 4 in Cheat", "KillUnit 4 in ProcessDeaths", "KillUnit 5 in ProcessDeaths", "KillUnit 6 in ProcessDeaths"],
            Calls);
        // No phase may stay set once the message is finished.
        Assert.Null(_state.GetCurrentPhase());
    }

    [Fact]
    public void EachPendingAbilityFinishesBeforeTheNext()
    {
        Start();
        // Both abilities wait before any message is applied; the message below only supplies a
        // phase after which they are carried out.
        _state.AddPendingTriggeredAbility(_unit, TriggeredAbilityType.None, default);
        _state.AddPendingTriggeredAbility(_other, TriggeredAbilityType.None, default);
        _operations.On("TriggerAbility", arguments =>
        {
            // The first ability causes damage, whose event must be processed before the second
            // ability is triggered: 4 triggers, 4 is damaged, then 5 triggers.
            if (arguments[0] == _unit) _state.AddDamageEvent(null, null, _unit);
            return Record("TriggerAbility", arguments);
        });
        _processor.Apply(new SkipToNextWaveMessage());
        Assert.Equal(
            [
                "SkipToNextWave in SkipToNextWave", "TriggerAbility 4 in ProcessPendingTriggeredAbilities",
                "ProcessPostDamageEvent 4 in ProcessDamageEvents", "TriggerAbility 5 in ProcessPendingTriggeredAbilities",
            ],
            Calls);
    }

    [Fact]
    public void AFinishedBattleRunsNoPhase()
    {
        Start();
        _state.GetMatch().Stage = MatchStage.Finished;
        // Dropped whole in a finished battle: neither the ability nor a closing check is called.
        _processor.Apply(new ActiveAbilityMessage(_unit.Id, _other.Id, ActiveAbilityType.Heal, false));
        Assert.Empty(_calls);
        // Changing a stat works in any phase or none, so it still gets through and is noted with
        // an empty phase.
        _processor.Apply(new ModifyStatMessage(_unit.Id, StatType.Health, 3));
        Assert.Equal(["TransformUnit 4 in "], _calls);
    }

    [Fact]
    public void AbilitiesNeedACasterAndATargetInPlay()
    {
        Start();
        // A unit that has fled still exists in the state but can no longer be a target. The
        // unknown caster 99 is turned away in the same way, without a closing check.
        _other.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Fled);
        _processor.Apply(new ActiveAbilityMessage(_unit.Id, _other.Id, ActiveAbilityType.Heal, false));
        _processor.Apply(new ActiveAbilityMessage((EntityId)99, _unit.Id, ActiveAbilityType.Heal, false));
        Assert.Empty(_calls);
        // Caster and target may be the same unit.
        _processor.Apply(new ActiveAbilityMessage(_unit.Id, _unit.Id, ActiveAbilityType.Heal, false));
        Assert.Equal(["ActiveAbility 4 in ActiveAbility"], Calls);
    }

    /// <summary>
    /// Pairs each message with the one call expected from it. The data is static and cannot read
    /// the fields, so the ids 3, 4 and 5 must match the player and units made in the constructor. A
    /// text ending in "in " marks a message that runs outside any phase.
    /// </summary>
    public static TheoryData<IInputMessage, string> Phases => new()
    {
        { new PickUnitMessage(), "PickUnit in PickUnit" },
        { new RerollDraftOptionMessage(), "RerollDraftOptions in RerollDraftOption" },
        { new FinishUnitTurnMessage((EntityId)4), "FinishUnitTurn 4 in FinishUnitTurn" },
        { new SurrenderMessage((EntityId)3), "Surrender in Surrender" },
        { new StartTurnMessage(), "ContinueTurnPhase in StartTurn" },
        { new MoveUnitMessage((EntityId)4, [new(0, 0)], false), "MoveUnit 4 in MoveUnit" },
        { new CheatMoveUnitMessage((EntityId)4, [new(0, 0)], false), "MoveUnit 4 in Cheat" },
        { new CheatTransformUnitRarityMessage((EntityId)4, Rarity.Epic), "TransformUnitToRarity 4 in Cheat" },
        { new FleeMessage { ActorId = (EntityId)4, attackingUnitId = (EntityId)5 }, "Flee 5 in Cheat" },
        { new DestroyMachineMessage((EntityId)4), "DestroyMachine 4 in Cheat" },
        { new DirectDamageMessage { CasterId = (EntityId)4, TargetId = (EntityId)5 }, "DirectDamage 5 in Damage" },
        { new MachineDamageMessage { CasterId = (EntityId)4, TargetId = (EntityId)5 }, "MachineDamage 5 in Damage" },
        { new RemoveUnitMessage { UnitId = (EntityId)4 }, "RemoveUnit 4 in " },
        { new AddUnitBonusMessage((EntityId)4, UnitBonus.FirstDefenseBlock), "AddUnitBonus 4 in " },
    };

    /// <summary>Deaths, waves and the end of the turn follow a phase; what runs in none changes the battle at once and nothing else.</summary>
    [Theory, MemberData(nameof(Phases))]
    public void EachMessageHasItsPhase(IInputMessage message, string call)
    {
        // The moves in the data lead to (0, 0), so the board needs a tile there.
        _state.GetMatchBoard().Initialize(1, 1);
        _state.GetMatchBoard().Tiles[0, 0] = Add(Blueprints.Tile((EntityId)8)).Id;
        Start();
        // The container must be transparent: the inner message gets its own phase.
        _processor.Apply(new TestContainerMessage(message));
        Assert.Equal([call], Calls);
        // A phase must be followed by the check for the end of the turn, and a message without one
        // must not be. So "MoveUnit 4 in Cheat" expects the check, while "RemoveUnit 4 in "
        // expects none.
        Assert.Equal(!call.EndsWith("in ", StringComparison.Ordinal), _calls.Exists(made => made.StartsWith("VerifyAutomaticTurnEnd", StringComparison.Ordinal)));
    }

    [Fact]
    public void AReservationEndsWithItsPhase()
    {
        Start();
        var tile = Add(Blueprints.Tile((EntityId)8));
        _state.AddToPools(tile, EntityPool.Tiles);
        // Reserved and never released by the test, so the end of the phase has to clear it and log
        // one warning.
        tile.ReserveForUnit(_unit);
        _processor.Apply(new SkipToNextWaveMessage());
        Assert.False(tile.IsTileReserved());
        Assert.Contains("was still reserved for", Assert.Single(_warnings));
    }

    [Fact]
    public void TestersSwitchReinforcementOnAndOff()
    {
        Start();
        // The message carries no value. The first one sets the points to 99, and the same message
        // again takes them back to 0.
        _processor.Apply(new CheatReinforcementMessage());
        Assert.Equal(99, _player.GetComponent<DraftingComponent>().ResurrectDraftingPoints);
        _processor.Apply(new CheatReinforcementMessage());
        Assert.Equal(0, _player.GetComponent<DraftingComponent>().ResurrectDraftingPoints);
    }
}
