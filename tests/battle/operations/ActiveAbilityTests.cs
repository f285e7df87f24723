/*
 * Runs the active ability operation, and the ones that reset, block and delay abilities, against a
 * fake ability whose answers each test can change. The constructor puts a caster and an enemy
 * target on the board and gives the caster a normal attack and Burrowers. The stubs read the
 * fields at the moment of the call, so a test may alter a rule even while an ability is running,
 * through the bench's trigger callback. What happened is judged from the return value, the bench's
 * log and the caster's components.
 */
namespace KalnBattle.Tests;

public class ActiveAbilityTests
{
    private readonly MatchBench _bench = new();
    private readonly IEntity _caster, _target;
    private readonly Fake _ability;
    /// <summary>
    /// Answer of the trigger that decides whether the use finishes the caster's turn.
    /// </summary>
    private bool _endsTurn = true;
    /// <summary>
    /// The rule that the target breaks at the start of a use. None lets the use begin.
    /// </summary>
    private TargetingRule _brokenRule = TargetingRule.None;

    public ActiveAbilityTests()
    {
        _caster = _bench.Unit(_bench.Human, "00");
        _target = _bench.Unit(_bench.Computer, "10");
        foreach (var type in new[] { ActiveAbilityType.NormalAttack, ActiveAbilityType.Burrowers }) _caster.GetComponent<ActiveAbilityComponent>().Add(type, new(3, 120));
        var ability = Fake.Of<IActiveAbility>(out _ability);
        var trigger = Fake.Of<IAbilityTrigger>(out var triggerStub);
        triggerStub["ShouldTrigger"] = _ => _endsTurn;
        _bench.Abilities["GetActive"] = _ => ability;
        _ability["GetActualTarget"] = args => args[1];
        _ability["EndsTurn"] = _ => trigger;
        _ability["ActiveAbilityIsUsed"] = _ => true;
        _ability["GetCooldownAfterUse"] = _ => 2;
        // The second argument is the number of uses including the current one, so the ability
        // allows two uses before it is spent.
        _ability["CanStillBeUsed"] = args => (int)args[1]! < 2;
        _ability["GetInvalidTargetReason"] = _ => new GenericBrokenTargetingRule(_brokenRule);
        // Once a use is under way the target is judged by this separate question, which finds
        // nothing wrong here.
        _ability["GetInvalidTargetReasonForContinue"] = _ => NoBrokenTargetingRule.Instance;
        _ability["ExecuteOn"] = args =>
        {
            // Logs the counter from the temporary data as well, so a test can see whether its
            // options reached the execution.
            _bench.Log.Add($"Execute {((AbilityState)args[0]!).TempData.Counter} on {(int)((AbilityEntities)args[1]!).Target.Id}");
            return null;
        };
        // Runs the passed delegate at once and hands back its result, so the effects happen inside
        // the same call.
        _bench.Operations["SimulateEffects"] = args => ((Delegate)args[2]!).DynamicInvoke();
    }

    private bool Use(ActiveAbilityType type = ActiveAbilityType.Burrowers, ActiveAbilityOptions options = default) =>
        _bench.Make<ActiveAbilityOperation>().Execute(_caster, _target, type, options);

    [Fact]
    public void AUseInItsOrder()
    {
        Assert.True(Use());
        var id = (int)_caster.Id;
        // The order is the contract: the action is spent before anything can react, the effects
        // lie inside the group, and the ability's record is written only after the turn has ended.
        // The cooldown shows 3 although the ability answers 2, so one turn is added on use. The
        // doubled $ keeps the single braces of the group as plain text.
        Assert.Equal(
            $$"""
            ChangeStats {{id}} UnitStats_ActionsAvailable=0
            !PreUnitAbility
            Ability_Power {{id}} Burrowers {
            Execute 0 on {{(int)_target.Id}}
            !UnitAbility
            !UnitActiveAbility
            }
            !ArrivedAtFinalTile
            !UnitFinishedTurn
            ChangeStats {{id}} UnitStats_TurnFinished=1
            ChangeAbility {{id}} UnitStats_ActiveAbility_Id={{(int)ActiveAbilityType.Burrowers}} UnitStats_ActiveAbility_CanStillBeUsed=1 UnitStats_ActiveAbility_RemainingCooldownTurns=3 UnitStats_ActiveAbility_IsDisabled=0
            !UnitPostAbility
            """, _bench.TakeLog());
        Assert.True(_caster.DidAttack());

        // It may be used twice.
        Use();
        // The second use brings the count to 2, which is no longer below the limit of 2.
        Assert.Contains("CanStillBeUsed=0", _bench.Log.Last(entry => entry.StartsWith("ChangeAbility", StringComparison.Ordinal)));
        // A reset needs the consent of both the ability and the unit. After it the count starts
        // again, so the next use is number 1 and leaves one more.
        _ability["CanBeReset"] = _ => true;
        _bench.Attack["EntityCanHaveActiveAbilityReset"] = _ => true;
        _bench.Make<ResetActiveAbilityOperation>().Execute(_caster);
        Use();
        Assert.Contains("CanStillBeUsed=1", _bench.Log.Last(entry => entry.StartsWith("ChangeAbility", StringComparison.Ordinal)));
        _bench.Make<SetActiveAbilityUsedOperation>().Execute(_caster, ActiveAbilityType.Burrowers);
        var record = _caster.GetComponent<ActiveAbilityComponent>().GetOrNull(ActiveAbilityType.Burrowers)!;
        // Marking the ability as used raises the count from 1 to 2 but does not add to the total,
        // which stays at the three real uses and was not cleared by the reset.
        Assert.Equal((2, 3, false), (record.AmountOfTimesUsed, record.TotalUsageCount, record.CanStillBeUsed));

        foreach (var refusal in new[] { "the ability", "the unit" })
        {
            // The second round lets the ability agree again, so that the unit's refusal alone has
            // to prevent the reset.
            if (refusal == "the ability") _ability["CanBeReset"] = _ => false;
            else (_ability["CanBeReset"], _bench.Attack["EntityCanHaveActiveAbilityReset"]) = (_ => true, _ => false);
            _bench.Make<ResetActiveAbilityOperation>().Execute(_caster);
            Assert.False(record.CanStillBeUsed);
        }
    }

    /// <summary>
    /// No wait minus 1 stays no wait and reports nothing. No wait plus 2 becomes 2, and 2 minus 5
    /// stops at 0, each with one reported step.
    /// </summary>
    [Theory]
    [InlineData(null, -1, null, 0)]
    [InlineData(null, 2, 2, 1)]
    [InlineData(2, -5, 0, 1)]
    public void AWaitThatChanges(int? before, int amount, int? after, int steps)
    {
        var record = _caster.GetComponent<ActiveAbilityComponent>().GetOrNull(ActiveAbilityType.Burrowers)!;
        record.RemainingCooldownTurns = before;
        _bench.Make<ChangeAbilityCooldownOperation>().Execute(_caster, ActiveAbilityType.Burrowers, amount);
        Assert.Equal((after, steps), (record.RemainingCooldownTurns, _bench.Log.Count));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverIsHeldBackUsesNothing(bool includesAttack)
    {
        var effect = Blueprints.Effect((EntityId)_bench.State.GetMatch().NextId());
        _bench.Make<UpdateActiveAbilityBlockerOperation>().Execute(_target, _caster, effect, isBlocking: true, includesAttack, includeMachinePrimaryAbility: false);
        // Burrowers is refused in both rows, and the normal attack only if the block includes it.
        // The tuple is evaluated from left to right, so the refused use comes first.
        Assert.Equal((false, !includesAttack), (Use(), Use(ActiveAbilityType.NormalAttack)));
        _bench.Make<UpdateActiveAbilityBlockerOperation>().Execute(_target, _caster, effect, isBlocking: false, includeNormalAttack: false, includeMachinePrimaryAbility: false);
        Assert.True(Use());
    }

    [Fact]
    public void ARegularAttackThatDoesNotEndTheTurn()
    {
        // The options keep both flags off the caster although the trigger says that the turn ends.
        // The counter of 5 travels with this one use only, and the stored state still reads 0
        // afterwards.
        Assert.True(Use(ActiveAbilityType.NormalAttack, new() { SkipEndTurnFlag = true, SkipAbilityFlag = true, TempData = new() { Counter = 5 } }));
        Assert.DoesNotContain("!UnitActiveAbility", _bench.Log);
        Assert.Contains($"Execute 5 on {(int)_target.Id}", _bench.Log);
        Assert.Empty(_caster.GetComponent<UnitFlagsComponent>().Flags);
        Assert.Equal(0, _caster.GetComponent<ActiveAbilityComponent>().GetNormalAttack()!.AbilityState.TempData.Counter);
    }

    /// <summary>
    /// Error refuses the use and logs one message, Skip refuses it silently, and Allow carries it
    /// out despite the broken rule.
    /// </summary>
    [Theory]
    [InlineData(InvalidTargetPolicy.Error, false, 1)]
    [InlineData(InvalidTargetPolicy.Skip, false, 0)]
    [InlineData(InvalidTargetPolicy.Allow, true, 0)]
    // Whom another ability calls to attack may be unable to follow; that is nobody's mistake.
    [InlineData(InvalidTargetPolicy.Error, false, 0, ActiveAbilityType.Duel)]
    public void AWrongTarget(InvalidTargetPolicy policy, bool runs, int errors, ActiveAbilityType parent = ActiveAbilityType.None)
    {
        _brokenRule = TargetingRule.TargetIsEnemy;
        // None in a row stands for a use without a parent and is turned into null here.
        Assert.Equal(runs, Use(options: new() { InvalidTargetPolicy = policy, ParentAbilityOrEffect = parent == ActiveAbilityType.None ? null : parent }));
        Assert.Equal(errors, _bench.Errors.Count);
    }

    [Theory]
    [InlineData("other", true)]
    [InlineData("dead", true)]
    [InlineData("nobody", false)]
    public void TheTargetCanBeReplacedAtTheLastMoment(string replacement, bool expected)
    {
        // What the caster does must not be judged by the rules for a start again.
        _endsTurn = false;
        _bench.OnTrigger = (trigger, _) =>
        {
            // Acts only on the event before the ability, and only while the target still stands on
            // its tile, so the swap cannot happen twice.
            if (trigger != EventTriggerType.PreUnitAbility || _target.GetMainTile(_bench.State) != _bench.Board[1, 0]) return;
            _bench.Processor.RemoveUnitFromTiles(_target, removeTileFromUnit: true);
            if (replacement == "nobody") return;
            // From here on the starting rule would refuse any target. The use still goes through,
            // which shows that the rule is not asked again.
            _brokenRule = TargetingRule.TargetIsEnemy;
            var other = _bench.Unit(_bench.Computer, "10");
            if (replacement == "dead") other.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        };
        Assert.Equal(expected, Use());
        // A dead replacement is not executed on, yet the use still counts as done. With nobody on
        // the tile the use fails.
        Assert.Equal(replacement == "other", _bench.Log.Exists(entry => entry.StartsWith("Execute")));
        // Even the failed use has cost the caster its attack, because that is recorded before the
        // event fires.
        Assert.Equal((true, false), (_caster.DidAttack(), _caster.HasFlag(UnitFlag.TurnFinished)));
    }

    [Fact]
    public void ACasterThatDiesBeforeDoesNothing()
    {
        // The callback ignores which event it gets, so the caster is dead from the first one on,
        // before the effects run.
        _bench.OnTrigger = (_, _) => _caster.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        Assert.False(Use());
        Assert.True(Use(options: new() { SkipAliveCheck = true }));
    }
}
