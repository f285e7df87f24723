/*
 * Checks how a turn passes from player to player, what its start and end do to units, machines and
 * effects, and when the match ends instead. Tests drive a bench through its processor, or through
 * an operation made on the spot, and compare the turn state and a text log with what is expected.
 * Calls replaced through Note show up in that log with parentheses, and events with a leading
 * exclamation mark. TakeLog also empties the log, so its place between two steps decides what the
 * next assertion sees. xUnit creates a new object for every test case, so no bench is shared
 * between them.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class TurnFlowTests
{
    private readonly MatchBench _bench = new();

    public TurnFlowTests()
    {
        // None of the operations that the tests below replace through Note is in this list. A name
        // that is in both would leave it unclear whether the test sees the real step or the
        // recorded one.
        _bench.Run(
            "ContinueTurnPhase", "ChangeTurn", "PrepareTurn", "StartTurn", "EndTurn", "VerifyAutomaticTurnEnd", "SetTempPlayerTurn", "ResetTempPlayerTurn",
            "FinishMatch");
        // With this off, a turn that follows a human's stops in the Change stage until a manual
        // start. Both stages are then set to Start, so that a test begins inside a running turn
        // with no stage change outstanding.
        _bench.Configuration.Turn.IsStartTurnAutomaticAfterHuman = false;
        (Turn.CurrentTurnStage, Turn.RequestedTurnStage) = (TurnStage.Start, TurnStage.Start);
    }

    private TurnComponent Turn => _bench.Turn;

    /// <summary>
    /// Pending spawns are not skipped here, so a wave that is due comes before the end of the turn.
    /// Tests that want to pass over a wave call the processor themselves.
    /// </summary>
    private void EndTurn(bool forced = false) => _bench.Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: false, isForcedEndTurn: forced);

    /// <summary>
    /// The flag is what lets a turn end without the unit acting: a unit of the current player that
    /// lacks it keeps the turn open.
    /// </summary>
    private IEntity IdleUnit(IEntity player, string place, params UnitTrait[] traits)
    {
        var unit = _bench.Unit(player, place, traits);
        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.NoActionAvailable);
        return unit;
    }

    [Fact]
    public void ATurnEndsOnceNobodyCanActAndTheNextWaitsAfterAHuman()
    {
        var unit = _bench.Unit(_bench.Human, "00");
        _bench.Unit(_bench.Computer, "22");
        // The human's unit can still act, so this call must change nothing. The second call
        // differs by one flag, which pins the cause of the turn's end to it.
        EndTurn();
        Assert.Equal(TurnStage.Start, Turn.CurrentTurnStage);

        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.NoActionAvailable);
        EndTurn();
        // The computer is already the current player while the stage is still Change: the switch
        // of player and the start of the turn are separate steps, and the wait falls between them.
        Assert.Equal((_bench.Computer.Id, TurnStage.Change), (Turn.CurrentPlayerId, Turn.CurrentTurnStage));
        Assert.Contains("Waiting for turn start (not automatic)", _bench.Errors);
        _bench.TakeLog();

        _bench.Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: false, isManual: true);
        // The log prints entity ids as plain numbers, hence the casts.
        var (match, human, computer) = ((int)_bench.State.GetMatchEntity().Id, (int)_bench.Human.Id, (int)_bench.Computer.Id);
        // The whole text is compared, so the order counts: PrepareTurn writes the new player and
        // the turn count before StartTurn opens its group, and the five events are raised inside
        // that group. The two dollar signs make a single brace literal text and a double one a
        // placeholder.
        Assert.Equal(
            $$"""
            PrepareTurn {{match}} Match_CurrentPlayerId={{computer}} Match_PreviousPlayerId={{human}} Match_AmountOfTurnsStartedByCurrentPlayer=1
            StartTurn {{match}} {
            StartTurn {{match}} Match_PreviousPlayerId={{human}}
            !TurnStart_EffectActivation
            !TurnStart_Other
            !TurnStart_EnvironmentEffects
            !TurnStart_DelayedAttacks
            !TurnStart_Actions
            }
            """, _bench.TakeLog());
    }

    [Fact]
    public void AManualStartIsGoodForOneTurn()
    {
        // The turns of the other two are empty and end at once. The human's must wait, though it follows from the same start.
        _bench.AddPlayer(PlayerType.Human, TeamId.Team3);
        _bench.State.GetMatch().IsTestBattle = true;
        Turn.SetCurrentPlayer(_bench.Computer.Id);
        Turn.UpdateTurnStage(TurnStage.Change);
        _bench.Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: false, isManual: true);
        // Change with the human as current player means that the turn was handed over but not
        // started. The manual flag covered the computer's turn; had it been passed along the
        // chain, the stage here would be Start or later.
        Assert.Equal((_bench.Human.Id, TurnStage.Change), (Turn.CurrentPlayerId, Turn.CurrentTurnStage));
    }

    [Fact]
    public void TheEnvironmentsTurnPassesUnseen()
    {
        var environment = _bench.AddPlayer(PlayerType.Environment, TeamId.Environment);
        IdleUnit(_bench.Human, "00");
        _bench.Unit(_bench.Computer, "22");
        // Swaps the second and third places, so that the environment comes between the human and
        // the computer. Left at the end, it would not be reached by a single end of turn.
        _bench.Configuration.Player.TurnOrder.Reverse(1, 2);
        EndTurn();
        // The previous player is the human, not the environment, although the latter's turn came
        // in between.
        Assert.Equal((_bench.Computer.Id, _bench.Human.Id), (Turn.CurrentPlayerId, Turn.PreviousPlayerId));
        // Its turn is still counted as one started and one ended, so it was played and not just
        // skipped.
        Assert.Equal((1, 1), (Turn.GetAmountOfTurnsStartedByPlayer(environment.Id), Turn.GetAmountOfTurnsEndedByPlayer(environment.Id)));
    }

    /// <summary>
    /// No player has a unit, so every turn would end as soon as it began. The forced calls must
    /// return instead of passing the turn round without end, and an environment in the order must
    /// make no difference.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AMatchThatNobodyCanPlayStandsStill(bool hasEnvironment)
    {
        if (hasEnvironment) _bench.AddPlayer(PlayerType.Environment, TeamId.Environment);
        Turn.UpdateTurnStage(TurnStage.Change);
        _bench.Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: true, isManual: true);
        EndTurn(forced: true);
        Assert.Equal(MatchStage.Running, _bench.State.GetMatch().Stage);
    }

    [Fact]
    public void AMatchThatNoComputerCanPlayEnds()
    {
        // The same empty board as in the test before, but without a human to wait for. Now the
        // match is finished with EveryoneLost, where it kept running before.
        _bench.Human.GetComponent<PlayerComponent>().Type = PlayerType.AI;
        Turn.UpdateTurnStage(TurnStage.Change);
        _bench.Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: true, isManual: true);
        Assert.Equal((MatchStage.Finished, BattleWinnerReason.EveryoneLost), (_bench.State.GetMatch().Stage, _bench.State.GetMatch().EndReason));
    }

    [Fact]
    public void AMatchLeftToUnitsThatActByThemselvesEnds()
    {
        // Uses a whole battle in place of the bench. Both sides have nothing but a Summon, which
        // acts without its player, and neither is able to decide the match, so it has to be over
        // by the time Start returns.
        var battle = new Battle();
        battle.Add(Battle.You, 4, 0, unit => unit.Traits.AddRange([UnitTrait.Summon, UnitTrait.NonAttacking]));
        battle.Add(Battle.Foe, 4, 8, unit => unit.Traits.AddRange([UnitTrait.Summon, UnitTrait.Steppable]));
        battle.Start();
        Assert.True(battle.State.IsMatchFinished());
        Assert.Contains("Match_Lost", battle.Output);
    }

    [Fact]
    public void AnInterruptionHoldsTheTurnUntilItIsOver()
    {
        IdleUnit(_bench.Human, "00");
        var enemy = _bench.Unit(_bench.Computer, "22");
        _bench.Processor.SetTempPlayerTurn(_bench.Computer);
        // The repeated call must not stack. One end of the interruption below clears both the
        // temporary player and the block, which would fail if two had been counted.
        _bench.Processor.SetTempPlayerTurn(_bench.Computer);
        // The human's own unit is idle, yet the turn stays: during the interruption it is the
        // computer's unit that counts, and that one can still act.
        EndTurn();
        Assert.Equal((true, true, 0), (Turn.HasTempPlayer, Turn.IsTurnChangeBlocked, Turn.GetAmountOfTurnsEnded(0)));
        _bench.Note("FinishAutomaticUnitsTurn");

        enemy.GetComponent<UnitFlagsComponent>().Add(UnitFlag.NoActionAvailable);
        EndTurn();
        // A single call ends the interruption and then the human's turn, so the count of ended
        // turns goes from 0 to 1 without a second request.
        Assert.Equal((false, false, 1), (Turn.HasTempPlayer, Turn.IsTurnChangeBlocked, Turn.GetAmountOfTurnsEnded(0)));
        // Compares just the start of the entry, up to the player's id, so the remaining arguments
        // are left open. The id has to be that of the human, whose turn was interrupted.
        Assert.Contains(_bench.Log, entry => entry.StartsWith($"FinishAutomaticUnitsTurn({(int)_bench.Human.Id}", StringComparison.Ordinal));
        Assert.Equal(_bench.Computer.Id, Turn.CurrentPlayerId);
    }

    [Fact]
    public void ATurnEndsWhenItsWaveHasComeAndNothingHoldsIt()
    {
        IdleUnit(_bench.Human, "00");
        _bench.Unit(_bench.Computer, "22");
        _bench.Human.GetComponent<PlayerComponent>().AddUnitToSpawnInTurn(1, new() { UnitId = "a" });
        // Replaces the spawning by a log entry. The wave therefore stays pending, and the later
        // calls have to skip it explicitly.
        _bench.Note("SpawnUnitsOfTurn");
        EndTurn();
        // Asking for the wave takes the place of ending the turn, so the human is still the
        // current player.
        Assert.Equal(("SpawnUnitsOfTurn()", _bench.Human.Id), (Assert.Single(_bench.Log), Turn.CurrentPlayerId));
        // With the wave skipped, the block is the one thing left that holds the turn. The same
        // call is made before and after it is lifted, so the difference in outcome comes from the
        // block alone.
        Turn.BlockTurnChange();
        _bench.Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: true, isForcedEndTurn: false);
        Assert.Equal(_bench.Human.Id, Turn.CurrentPlayerId);
        Turn.UnblockTurnChange();
        _bench.Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: true, isForcedEndTurn: false);
        Assert.Equal(_bench.Computer.Id, Turn.CurrentPlayerId);
    }

    [Fact]
    public void AnOpenDraftHoldsTheTurnUnlessThePlayerEndsIt()
    {
        IdleUnit(_bench.Human, "00");
        _bench.Unit(_bench.Computer, "22");
        // One open choice is enough to hold the turn, though the only unit of the human is idle.
        _bench.Human.GetComponent<DraftingComponent>().PendingDraftingUnitIndices = [0];
        EndTurn();
        Assert.Equal(_bench.Human.Id, Turn.CurrentPlayerId);

        // A turn that waits for the pick has not even started; the pick fails here, and must not hold it up for ever.
        Turn.UpdateTurnStage(TurnStage.Draft);
        // The recorded call picks nothing, so the draft is still open when the operation returns.
        // The forced end has to go on regardless.
        _bench.Note("PickUnit");
        EndTurn(forced: true);
        Assert.Equal(_bench.Computer.Id, Turn.CurrentPlayerId);
        // This form of Assert.Single counts entries equal to the given text and ignores others.
        // The empty first argument is a null in the recorded call.
        Assert.Single(_bench.Log, "PickUnit(, False)");
    }

    [Fact]
    public void ANewTurnLetsEverybodyActAgainAndForgetsTheLastOne()
    {
        var (own, enemy) = (_bench.Unit(_bench.Human, "00"), _bench.Unit(_bench.Computer, "22"));
        // The machine is entered by hand in three places: the state, the pool of living machines
        // and its owner's MachineId.
        var machine = Blueprints.Machine((EntityId)_bench.State.GetMatch().NextId());
        _bench.State.Add(machine);
        _bench.State.AddToPools(machine, EntityPool.AliveMachines);
        _bench.Human.GetComponent<PlayerComponent>().MachineId = machine.Id;
        foreach (var actor in new[] { own, enemy, machine })
        {
            // Every actor gets the same attack and the same two flags, so the differences asserted
            // below come from whose turn is starting.
            actor.GetBaseUnitComponent()!.RegisterAttackMade(enemy, totalCrits: 1);
            foreach (var flag in new[] { UnitFlag.ActiveAbilityUsed, UnitFlag.TurnFinished }) actor.GetComponent<UnitFlagsComponent>().Add(flag);
        }
        var struck = enemy.GetComponent<UnitComponent>();
        (struck.NumAttacksReceivedThisTurn, struck.NumCritAttacksReceivedThisTurn, struck.LastHitDamageTakenThisTurn, struck.KilledThisTurn) = (2, 1, 7, true);

        _bench.Note("PlayAutomaticUnits", "VerifyNextDrafting", "VerifyUnitsTurnFinished");
        _bench.Processor.StartTurn();
        // Events have no parenthesis and drop out here, which leaves the noted calls in order.
        // Units are checked before the automatic ones play, and drafting comes last.
        Assert.Equal(
            ["VerifyUnitsTurnFinished", "PlayAutomaticUnits", "VerifyNextDrafting"],
            _bench.Log.Where(entry => entry.Contains('(')).Select(entry => entry.Split('(')[0]));
        // Flags are cleared for the side whose turn starts. The enemy keeps its two until its own
        // turn.
        Assert.Equal([0, 2, 0], new[] { own, enemy, machine }.Select(actor => actor.GetComponent<UnitFlagsComponent>().Flags.Count));
        // Tallies of attacks made, unlike flags, are reset for the enemy too.
        foreach (var actor in new[] { own, enemy, machine })
            Assert.Equal((0, 0, 0), (actor.GetBaseUnitComponent()!.UnitsAttackedThisTurn.Count, actor.GetBaseUnitComponent()!.TotalAttacksMadeThisTurn, actor.GetBaseUnitComponent()!.NumCritHitsMadeThisTurn));
        // The last hit is moved and not lost: the 7 taken this turn becomes the damage of the last
        // turn, while the other counters go back to nothing.
        Assert.Equal((0, 0, 7, false), (struck.NumAttacksReceivedThisTurn, struck.NumCritAttacksReceivedThisTurn, struck.LastHitDamageTakenLastTurn, struck.KilledThisTurn));
        Assert.Equal((1, 0, 1), (own.GetBaseUnitComponent()!.StartedTurns, struck.StartedTurns, machine.GetBaseUnitComponent()!.StartedTurns));
        Assert.Equal(own.GetMainTile(_bench.State)!.Id, own.GetComponent<UnitComponent>().CurrentRoundStartTileId);

        _bench.Processor.EndTurn(isAutomatically: false);
        Assert.True(machine.HasFlag(UnitFlag.TurnFinished));
    }

    [Fact]
    public void TheEndOfATurnCountsDownAbilitiesAndEffects()
    {
        var unit = _bench.Unit(_bench.Human, "00");
        unit.GetComponent<UnitComponent>().TilesMovedThisTurn = 2;
        var abilities = unit.GetComponent<ActiveAbilityComponent>();
        abilities.Add(ActiveAbilityType.NormalAttack, new(1));
        abilities.Add(ActiveAbilityType.Burrowers, new(1));
        // The second ability has a cooldown running and the first has none, so exactly one
        // countdown is expected in the log.
        abilities.Abilities[1].RemainingCooldownTurns = 2;
        var ability = Fake.Of<IActiveAbility>(out var abilityStub);
        abilityStub["ResetAbilityOnOwnerEndTurn"] = _ => true;
        // Just the normal attack asks to be reset at the end of its owner's turn. The placeholder
        // answers for the other type, which must not produce a ResetActiveAbility entry.
        _bench.Abilities["GetActive"] = args => (ActiveAbilityType)args[0]! == ActiveAbilityType.NormalAttack ? ability : Placeholder.Of<IActiveAbility>();
        var effect = Blueprints.Effect((EntityId)_bench.State.GetMatch().NextId());
        var component = effect.GetComponent<EffectComponent>();
        (component.EffectType, component.OwnerId, component.HasTurns, component.RemainingTurns) = (EffectType.Fire, unit.Id, true, 2);
        _bench.State.Add(effect);
        // One lasts for ever, and one is over.
        foreach (var isOver in new[] { false, true })
        {
            var other = Blueprints.Effect((EntityId)_bench.State.GetMatch().NextId());
            var past = other.GetComponent<EffectComponent>();
            (past.OwnerId, past.HasTurns, past.Removed, past.RemainingTurns) = (unit.Id, isOver, isOver, 3);
            _bench.State.Add(other);
        }
        _bench.Note("ResetActiveAbility", "ChangeAbilityCooldown");

        _bench.Processor.EndTurn(isAutomatically: false);
        var id = (int)unit.Id;
        // What concerns the unit comes before the TurnEnd event and the effects after it. An
        // effect with 2 turns left is therefore still at 2 while abilities react to that event,
        // and drops to 1 afterwards.
        Assert.Equal(
            $$"""
            !ArrivedAtFinalTile
            !UnitFinishedTurn
            ChangeStats {{id}} UnitStats_TurnFinished=1
            ChangeStats {{id}} UnitStats_ActionsAvailable=0
            ResetActiveAbility({{id}})
            ChangeAbilityCooldown({{id}}, Burrowers, -1)
            !TurnEnd
            Effect_Refresh {{(int)effect.Id}} Fire {
            UpdateEffectTurns {{id}} Effect_RemainingTurns=1
            }
            """, _bench.TakeLog());
        var unitComponent = unit.GetComponent<UnitComponent>();
        Assert.Equal((1, 0, 2), (unitComponent.FinishedTurns, unitComponent.TilesMovedThisTurn, unitComponent.TilesMovedLastTurn));
    }

    [Theory]
    [InlineData(BattleWinnerReason.WonMatch, 7, "Match_Winner_Reason=0 Match_Winner=7")]
    [InlineData(BattleWinnerReason.EveryoneLost, 0, "Match_Winner_Reason=3 Match_Lost=1")]
    public void AMatchEndsOnce(BattleWinnerReason reason, int winner, string tags)
    {
        _bench.Processor.FinishMatch(reason, (EntityId)winner);
        // The second call names another reason and another winner. Neither may reach the log or
        // replace the stored reason.
        _bench.Processor.FinishMatch(BattleWinnerReason.OutOfRounds, _bench.Human.Id);
        Assert.Equal($"!MatchEnd\nFinishMatch {(int)_bench.State.GetMatchEntity().Id} {tags}", _bench.TakeLog());
        Assert.Equal(reason, _bench.State.GetMatch().EndReason);
    }
}

/// <summary>
/// Tests the steps that concern single units within a turn. Most operations are made and executed
/// directly, without a whole turn around them.
/// </summary>
public class UnitTurnTests
{
    private readonly MatchBench _bench = new();

    [Fact]
    public void AUnitThatCanDoNothingIsMarkedUntilItCanAgain()
    {
        var unit = _bench.Unit(_bench.Human, "11");
        // A blocker takes away movement, the one thing this unit could still do, since no enemy is
        // on the board.
        unit.GetComponent<MovementComponent>().Blockers.Add((EntityId)9, default);
        var verify = _bench.Make<VerifyUnitsTurnFinishedOperation>();
        verify.Execute();
        verify.Execute();
        unit.GetComponent<MovementComponent>().Blockers.Clear();
        verify.Execute();
        // Three runs give two lines: the repeated run finds the mark already set and writes
        // nothing. A change is told once in each direction.
        Assert.Equal(
            $"ChangeStats {(int)unit.Id} UnitStats_ActionsAvailable=0\nChangeStats {(int)unit.Id} UnitStats_ActionsAvailable=1", _bench.TakeLog());

        unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.TurnFinished);
        unit.GetComponent<MovementComponent>().Blockers.Add((EntityId)9, default);
        verify.Execute();
        // A unit whose turn is finished is left alone, even though the blocker is back.
        Assert.Empty(_bench.Log);

        var machine = Blueprints.Machine((EntityId)_bench.State.GetMatch().NextId());
        _bench.State.Add(machine);
        _bench.Human.GetComponent<PlayerComponent>().MachineId = machine.Id;
        // False comes first, so the second pass also proves that the mark is taken off again once
        // the machine can fire.
        foreach (var canFire in new[] { false, true })
        {
            _bench.DamageQuery["MachineCanAttackAnyUnitWithAnyAbility"] = _ => canFire;
            verify.Execute();
            Assert.Equal(!canFire, machine.HasFlag(UnitFlag.NoActionAvailable));
        }
        _bench.Make<FinishAllCurrentPlayerUnitTurnsOperation>().Execute();
        Assert.True(machine.HasFlag(UnitFlag.TurnFinished));
    }

    [Fact]
    public void SummonsActByThemselvesAndFinish()
    {
        var summon = _bench.Unit(_bench.Human, "11", UnitTrait.Summon);
        _bench.Unit(_bench.Human, "12", UnitTrait.Hero);
        _bench.Operations["ComputerAction"] = args =>
        {
            _bench.Log.Add("act");
            // The operation calls for actions until the unit has none left, so the replaced action
            // has to set the mark itself. It does so at the second call, which gives two entries;
            // the Hero adds none.
            if (_bench.Log.Count == 2) _bench.Processor.MarkUnitAsNoActionAvailable((IEntity)args[0]!);
            return null;
        };
        var play = _bench.Make<PlayAutomaticUnitsOperation>();
        play.Execute(_bench.Human, skipAction: false);
        Assert.Equal(2, _bench.Log.Count(entry => entry == "act"));
        Assert.True(summon.HasFlag(UnitFlag.TurnFinished));
        _bench.TakeLog();
        play.Execute(_bench.Human, skipAction: false);
        Assert.Empty(_bench.Log);

        // Its last action can end the turn. In the next one it may act again.
        summon.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: true, removeMoved: true);
        _bench.Operations["ComputerAction"] = _ =>
        {
            // The turn goes to the computer and comes back to the human during the action.
            // Comparing the current player before and after would show no change, yet the summon
            // belongs to a new turn now and must not be marked as finished for it.
            foreach (var player in new[] { _bench.Computer, _bench.Human }) _bench.Turn.SetCurrentPlayer(player.Id);
            return null;
        };
        play.Execute(_bench.Human, skipAction: false);
        Assert.False(summon.HasFlag(UnitFlag.TurnFinished));
        // Finished by hand, so that the last part concerns the new unit alone.
        _bench.Processor.FinishUnitTurn(summon);

        var late = _bench.Unit(_bench.Human, "02", UnitTrait.Object);
        play.Execute(_bench.Human, skipAction: true);
        Assert.True(late.HasFlag(UnitFlag.TurnFinished));
        Assert.DoesNotContain("act", _bench.Log);
    }

    [Fact]
    public void AForcedActionLeavesTheUnitsTurnAsItWas()
    {
        var unit = _bench.Unit(_bench.Human, "11");
        var (flags, fresh) = (unit.GetComponent<UnitFlagsComponent>(), _bench.Unit(_bench.Human, "12"));
        UnitFlag[] done = [UnitFlag.Moved, UnitFlag.Teleported, UnitFlag.ArrivedAtFinalTile, UnitFlag.NoActionAvailable, UnitFlag.ActiveAbilityUsed, UnitFlag.TurnFinished];
        foreach (var flag in done) flags.Add(flag);
        // Starts at a value that no count can have, so the test fails if the action is not run at
        // all.
        var during = -1;
        _bench.Ai["ExecuteFor"] = _ =>
        {
            during = flags.Flags.Count;
            return null;
        };
        _bench.Make<ComputerActionOperation>().Execute([unit, fresh], forced: true);
        Assert.Equal(0, during);
        // The flags are taken off for the action and put back afterwards. Both sides are sorted
        // because their order is of no interest.
        Assert.Equal(done.Order(), flags.Flags.Order());
        Assert.Empty(fresh.GetComponent<UnitFlagsComponent>().Flags);

        // Nor does an ability that somebody else calls for give another one, or take it.
        List<bool> used = [];
        _bench.Ai["ExecuteAbilityActionFor"] = args =>
        {
            used.Add(((IEntity)args[0]!).HasFlag(UnitFlag.ActiveAbilityUsed));
            return null;
        };
        foreach (var called in new[] { unit, fresh })
        {
            var computer = _bench.Make<ComputerActionOperation>();
            computer.ExecuteAbilityActionFor(called, ActiveAbilityType.NormalAttack, false, null, null, force: true);
            computer.ExecuteAbilityActionFor(called, ActiveAbilityType.NormalAttack, [], force: true);
            // The unit that had used its ability still counts as having used it, and the fresh one
            // still has it to use.
            Assert.Equal(called == unit, called.HasFlag(UnitFlag.ActiveAbilityUsed));
        }
        // Two units times two overloads give four entries, all of them without the flag during the
        // call.
        Assert.Equal([false, false, false, false], used);
    }

    [Fact]
    public void ReactionsWaitForTheOutermostGroup()
    {
        _bench.Run<AtomicGroupOperation>("CreateAtomicGroup");
        _bench.Note("UnregisterEntityFromTriggers");
        _bench.Processor.CreateAtomicGroup(GroupType.NormalAttack_AtomicDamage, () =>
        {
            _bench.Processor.CreateAtomicGroup(
                GroupType.Damage, () => _bench.State.AddBattleEvent(new(EventTriggerType.UnitDeath, default, onlyNonAtomic: false)), null, null, null);
            // The removal is queued after the death event and before the outer group closes. It
            // must wait like the death, or the human would be unregistered too early to react.
            _bench.State.AddBattleEvent(new(BattleEventType.Removal, _bench.Human.Id));
            _bench.Log.Add("still inside");
        }, _bench.Human, null, "x");
        // The inner group closes without raising anything, as the entry written after it shows. A
        // group without a caster is printed with 0.
        Assert.Equal(
            ["NormalAttack_AtomicDamage " + (int)_bench.Human.Id + " x {", "Damage 0 {", "}", "still inside", "}"], _bench.Log.Take(5));
        // Whoever is gone by then still hears of what came before.
        Assert.Equal(["!UnitDeath", $"UnregisterEntityFromTriggers({(int)_bench.Human.Id})"], _bench.Log.Skip(5));

        Assert.Throws<InvalidOperationException>(() =>
            _bench.Processor.CreateAtomicGroup(GroupType.Damage, () => throw new InvalidOperationException(), null, null, null));
        // An exception must still leave atomic mode, or later reactions would wait for a group
        // that does not close any more.
        Assert.False(_bench.State.InAtomicMode);
    }
}
