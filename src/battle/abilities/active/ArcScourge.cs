/*
 * Sends a chain of strikes from unit to unit, gathers charge in the caster's persistent data on
 * the way, and finally turns the total into levels of MachineVengeance. The caster check enforces
 * a level limit and one use per turn; the target check ensures that the arc has somewhere to jump.
 * The ability neither ends the turn nor reports itself as used, so the caster check is what keeps
 * the limit per turn.
 */
namespace KalnBattle;

/// <summary>Strikes with an arc that jumps to an adjacent machine, or else to an adjacent enemy. Each machine on its way raises the caster's vengeance.</summary>
public sealed class ArcScourgeAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterMatchesDynamicRule),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Key of the running total. The strikes add to it, the vengeance step reads it and the last
    /// step resets it, so they must agree on it.
    /// </summary>
    private const string Gathered = "EffectLevel";

    public override IAbilityTrigger EndsTurn() => DSL.No;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        // With a limit of 5, level 4 may still use the ability and level 5 may not.
        if (caster.GetOwnedEffect(State, EffectType.MachineVengeance) is { } vengeance
            && vengeance.GetEffectLevel() >= Config.GetNumberConstant(Const.effectLevel_2))
            return TargetingRule.CasterMatchesDynamicRule;
        // If the ability is not found the value is null, which equals no turn number and so counts
        // as not used.
        var lastTurnUsed = caster.GetComponent<ActiveAbilityComponent>().GetActive(ActiveAbilityType.ArcScourge)?.LastTurnUsed;
        return lastTurnUsed == State.GetMatchTurn().GetAmountOfTurnsEnded(0) ? TargetingRule.AlreadyUseThisTurn : TargetingRule.None;
    }

    /// <summary>The arc must be able to jump: a target that is no machine needs another enemy or a machine next to it.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (target.IsUnit() && target.IsMechanical()) return TargetingRule.None;
        foreach (var unit in BattleQuery.GetAdjacentUnits(target))
            if (unit.IsEnemy(caster, State) || unit.IsMechanical())
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType vengeance = EffectType.MachineVengeance;
        var charge = DSL.AddPersistentData(AbilityType, DSL.Caster, DSL.Get(Gathered), Constant(Const.effectLevel));
        // JumpTargets admits a unit that is no enemy only if it is mechanical, so the else branch
        // can add charge without testing. With an effectLevel of 1, an enemy machine, a friendly
        // machine and an ordinary enemy give 2 charge.
        var strike = DSL.If(
            DSL.AreEnemies(DSL.Caster, DSL.ActiveTarget),
            Strike(DSL.ActiveTarget, MinMaxDamage(abilityState))
            + DSL.If(DSL.IsMechanical(DSL.ActiveTarget), DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.ActiveTarget) + charge),
            charge + DSL.Inform(TagKey.Custom_Unit_Id, DSL.ActiveTarget));
        var gathered = DSL.GetPersistentData(AbilityType, DSL.Caster, Gathered);
        // The order matters: the chain fills the total, the total raises or starts the vengeance,
        // and only then is it cleared. Without the reset, the next use would count the old charge
        // again.
        ExecuteAtomic(
            DSL.ChainBehaviour(
                DSL.Target, JumpTargets, Constant(Const.maxAdjacentTargets), strike,
                new ChainBehaviourOptions { SelectNextTargetBeforeExecutingTheLast = true })
            + DSL.If(
                DSL.HasEffect(DSL.Caster, vengeance), DSL.IncreaseEffectLevel(DSL.Caster, vengeance, gathered),
                DSL.AddEffect(vengeance, AbilityStateReference, DSL.Caster, DSL.Caster, new AddEffectBehaviourOptions { StartLevel = gathered }))
            + DSL.SetPersistentData(AbilityType, DSL.Caster, Gathered, DSL.Zero),
            entities, GroupType.Ability_AtomicGroup);
    }

    private TargetsSelector JumpTargets(TargetsSelector struck)
    {
        // The caster is removed because it can be next to a struck unit and would otherwise be a
        // possible target itself.
        var near = DSL.UnitsWithoutTraits(DSL.AdjacentUnits(struck, unique: true) - DSL.Caster, [UnitTrait.Steppable, UnitTrait.Object]);
        return DSL.UnitsWithTrait(near, UnitTrait.Mechanical).Otherwise(DSL.Enemies(DSL.Caster, near));
    }
}
