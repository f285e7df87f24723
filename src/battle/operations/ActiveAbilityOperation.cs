/*
 * Runs one use of an active ability, from the checks to the published result. Execute first
 * returns false for uses that are not possible, then raises the pre-ability triggers, runs the
 * ability inside an event group, records the use and sets the caster's flags. Those triggers can
 * change who stands on the target tile; in that case ExecuteForReplacedTarget picks the new unit
 * and calls Execute again in continue mode. The ability's record in the caster's
 * ActiveAbilityComponent holds the counters and cool-down that RegisterUse updates and Publish
 * sends out, so publishing has to follow registering.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Lets a unit use one of its abilities on a target.</summary>
public sealed class ActiveAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <returns>Whether the ability ran.</returns>
    public bool Execute(IEntity? caster, IEntity? target, ActiveAbilityType activeAbilityType, ActiveAbilityOptions options)
    {
        if (caster == null || !caster.TryGetComponent(out ActiveAbilityComponent? abilities))
        {
            // A missing caster or one without abilities is logged as an error, while an ability
            // that is absent or blocked is refused below without a log entry.
            LogError("ActiveAbilityOperation: Invalid caster for " + activeAbilityType, StackDict.New("caster", Describe(caster)));
            return false;
        }
        if (abilities.GetOrNull(activeAbilityType) is not { } record || caster.IsAbilityBlocked(activeAbilityType)) return false;
        var ability = AbilitiesDatabase.GetActive(record.AbilityName);
        var casterTiles = caster.GetTiles(State);
        // The ability may choose another target than the one passed in, so everything after this
        // works with actualTarget.
        if (ability.GetActualTarget(caster, target) is not { } actualTarget) return false;
        if (actualTarget.IsUnit() && !actualTarget.IsAlive(State) && !ability.CanContinueOnDeadTarget()) return false;
        if (IsInvalidTarget(ability, activeAbilityType, caster, casterTiles, actualTarget, options)) return false;
        // This only logs; the ability still runs.
        if (State.InAtomicMode && !options.SkipAtomicCheck && !StaticBattleRules.ActiveAbility.IsAllowedToStartInAtomicMode(activeAbilityType))
            LogError("ActiveAbilityOperation: Starting a new ability inside an atomic group: " + activeAbilityType, StackDict.New(
                "executionType", options.ExecutionType ?? ExecutionType.StartAbility, "target", Describe(actualTarget)));

        var targetTiles = actualTarget.GetTiles(State);
        // Remembered before the triggers run, so that the same test afterwards shows whether the
        // target has left its first tile. A target that is not a unit on that tile gives false.
        var isOnTile = IsOnFirstTile(actualTarget, targetTiles);
        var entities = new AbilityEntities(
            caster: caster, actor: caster, owner: caster, target: actualTarget, targetTile: actualTarget.GetMainTile(State), targetTiles: targetTiles,
            casterTile: casterTiles.Count > 0 ? casterTiles[0] : null, casterTiles: casterTiles, currentAbilityOrEffect: activeAbilityType,
            parentAbilityOrEffect: options.ParentAbilityOrEffect, triggerAbilityOrEffect: options.TriggerAbilityOrEffect ?? activeAbilityType);
        // Worked out once before the triggers, and used again when the flags are set after the
        // ability.
        var endsTurn = !options.SkipEndTurnFlag && ability.EndsTurn().ShouldTrigger(entities, EventTriggerType.Custom);
        if (endsTurn) Processor.MarkUnitAsNoActionAvailable(caster);
        // Reactions to this trigger can kill the caster or move the target, which is why both are
        // checked again before the ability runs.
        Processor.EvaluateAbilities(EventTriggerType.PreUnitAbility, entities);
        if (!options.SkipAliveCheck && caster.IsUnit() && caster.IsDead(State)) return false;
        // isOnTile is true only when the list has an entry, so targetTiles[0] exists here. The
        // list was taken before the triggers and still names the old place.
        if (actualTarget.IsUnit() && isOnTile && !IsOnFirstTile(actualTarget, targetTiles))
            return ExecuteForReplacedTarget(ability, caster, targetTiles[0].GetUnit(State), activeAbilityType, options, endsTurn);

        Logger.AddBreadcrumb(LogTopic.BattleLogic, "Executing ability: {0}, target Id: {1}", activeAbilityType, actualTarget.Id);
        // A cost of null or 0 is skipped because SpendAmmo treats a non-positive amount as an
        // error.
        if (record.AmmoCost is > 0 and var ammoCost && caster.IsMachinePrimaryAbilityType(activeAbilityType)) Processor.SpendAmmo(caster, ammoCost);
        Events.StartGroup(GroupType.Ability_Power, caster.Id, activeAbilityType.ToString(), actualTarget.Id);
        // The with expression makes a copy, so the temporary data applies to this use and the
        // stored AbilityState keeps its own.
        ability.ExecuteOn(options.TempData is { } tempData ? record.AbilityState with { TempData = tempData } : record.AbilityState, entities);
        // The ability itself runs with the counters from before this use; the refresh and the
        // triggers below already see the new ones.
        RegisterUse(record, ability, caster);
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        Processor.EvaluateAbilities(EventTriggerType.UnitAbility, entities);
        // A regular attack raises only UnitAbility; other abilities raise both triggers.
        if (!StaticBattleRules.ActiveAbility.IsRegularAttack(activeAbilityType)) Processor.EvaluateAbilities(EventTriggerType.UnitActiveAbility, entities);
        Events.FinishGroup();

        // Flags are set before the post-ability triggers, so reactions to those see a caster whose
        // use, and possibly turn, is already closed.
        AddFlagsAfterAbilityExecution(ability, caster, options.SkipAbilityFlag, endsTurn);
        Publish(caster, record);
        Processor.EvaluateAbilities(EventTriggerType.UnitPostAbility, entities);
        Services.BattleDataReporter.AddData("AbilityUsed", activeAbilityType.ToString());
        return true;
    }

    /// <summary>Runs an ability that belongs to no unit.</summary>
    public void ExecuteEnvironmentAbility(ActiveAbilityType activeAbilityType) =>
        AbilitiesDatabase.GetActive(activeAbilityType).ExecuteOn(new AbilityState(Level.CreateValidOrLockedLevel(1)), default);

    /// <summary>
    /// Compares by Id the unit now on the first tile. An empty list or an empty tile gives false.
    /// </summary>
    private bool IsOnFirstTile(IEntity unit, List<IEntity> tiles) => tiles.Count > 0 && tiles[0].GetUnit(State) is { } found && found.Id == unit.Id;

    private bool IsInvalidTarget(
        IActiveAbility ability, ActiveAbilityType abilityType, IEntity caster, List<IEntity> casterTiles, IEntity target, in ActiveAbilityOptions options)
    {
        // A policy that is not set counts as Error. Allow skips the targeting check altogether.
        var policy = options.InvalidTargetPolicy ?? InvalidTargetPolicy.Error;
        if (policy == InvalidTargetPolicy.Allow) return false;
        var executionType = options.ExecutionType ?? ExecutionType.StartAbility;
        // The rule is evaluated inside SimulateEffects with the caster on its present tiles.
        // Starting and continuing ask the ability different questions, and other execution types
        // do not ask it at all.
        var reason = Processor.SimulateEffects(caster, new UnitPosition(casterTiles), () => executionType switch
        {
            ExecutionType.StartAbility => ability.GetInvalidTargetReason(caster, casterTiles, target),
            ExecutionType.ContinueAbility => ability.GetInvalidTargetReasonForContinue(caster, casterTiles, target),
            _ => NoBrokenTargetingRule.Instance,
        });
        if (!reason.IsInvalid()) return false;
        // An attack that another ability started can have an invalid target without an error: its caster may be forced to attack others, or unable to strike from its tile.
        var isCalled = options.ParentAbilityOrEffect != null || options.TriggerAbilityOrEffect != null;
        if (policy == InvalidTargetPolicy.Error && !isCalled)
            LogError("ActiveAbilityOperation: Invalid target for " + abilityType, StackDict.New(
                "executionType", executionType, "target", Describe(target), "invalidTargetReason", reason.Type));
        return true;
    }

    /// <summary>Continues the ability on the unit that now stands where the target was.</summary>
    private bool ExecuteForReplacedTarget(
        IActiveAbility ability, IEntity caster, IEntity? newUnit, ActiveAbilityType abilityType, ActiveAbilityOptions options, bool endsTurn)
    {
        // The ability may redirect from the new unit as well, so the replacement goes through the
        // same target choice as the first one.
        var target = newUnit == null ? null : ability.GetActualTarget(caster, newUnit);
        var isDead = target.IsUnit() && !target.IsAlive(State) && !ability.CanContinueOnDeadTarget();
        if (target == null || isDead)
        {
            // The use still counts: without these flags the unit would seem to be in the middle of the ability.
            AddFlagsAfterAbilityExecution(ability, caster, options.SkipAbilityFlag, endsTurn);
            // A dead replacement gives true; having no replacement gives false.
            return isDead;
        }
        // The options are a struct passed by value, so the caller's copy keeps its execution type.
        // The second Execute repeats the checks and the pre-ability triggers, and can end up here
        // again if the target is replaced once more.
        options.ExecutionType = ExecutionType.ContinueAbility;
        return Execute(caster, target, abilityType, options);
    }

    /// <summary>
    /// The count is raised before CanStillBeUsed is asked, because the answer depends on the new
    /// number. ResetActiveAbilityOperation later clears LastTurnUsed and AmountOfTimesUsed but
    /// leaves UnresetedLastTurnUsed and TotalUsageCount. A cool-down of 2 is stored as 3; 0 is
    /// stored as null.
    /// </summary>
    private void RegisterUse(ActiveAbility record, IActiveAbility ability, IEntity caster)
    {
        record.LastTurnUsed = record.UnresetedLastTurnUsed = State.GetMatchTurn().GetAmountOfTurnsEnded(0);
        record.AmountOfTimesUsed++;
        record.TotalUsageCount++;
        record.CanStillBeUsed = ability.CanStillBeUsed(caster, record.AmountOfTimesUsed);
        // One turn is added because the end of the current turn counts already.
        record.RemainingCooldownTurns = ability.GetCooldownAfterUse() is > 0 and var cooldown ? cooldown + 1 : null;
    }

    /// <summary>
    /// skipAbilityFlag holds back only the ActiveAbilityUsed flag; the turn still ends when
    /// endsTurn is set.
    /// </summary>
    private void AddFlagsAfterAbilityExecution(IActiveAbility ability, IEntity caster, bool skipAbilityFlag, bool endsTurn)
    {
        if (!skipAbilityFlag && ability.ActiveAbilityIsUsed(caster)) caster.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ActiveAbilityUsed);
        if (endsTurn) Processor.FinishUnitTurn(caster);
    }

    /// <summary>
    /// A cool-down of null is sent as 0, and the ammunition tag is left out for abilities without a
    /// cost.
    /// </summary>
    private void Publish(IEntity caster, ActiveAbility record)
    {
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.UnitStats_ActiveAbility_Id, (int)record.AbilityName },
            { TagKey.UnitStats_ActiveAbility_CanStillBeUsed, record.CanStillBeUsed ? 1 : 0 },
            { TagKey.UnitStats_ActiveAbility_RemainingCooldownTurns, record.RemainingCooldownTurns ?? 0 },
            { TagKey.UnitStats_ActiveAbility_IsDisabled, record.IsDisabled ? 1 : 0 },
        };
        if (record.AmmoCost != null) tags.Add(TagKey.UnitStats_TriggeredAbility_EnoughAmmo, record.HasEnoughAmmo ? 1 : 0);
        Events.Action(StepType.ChangeAbility, caster.Id, tags);
    }
}
