/*
 * Puts a possession effect and a hidden damage override on the target and its living children,
 * makes the AI attack with them, and then removes both effects. Validation and the AI's choice of
 * target both go through GetPreferredAttackTarget, which simulates the possession to find whom a
 * unit could attack. A change to that search therefore affects which targets are offered as well
 * as how the possessed units behave.
 */
namespace KalnBattle;

/// <summary>Takes control of an enemy and the units that it spawned, and makes them attack once, if possible their own side.</summary>
public sealed class AttemptedPossessionAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.TargetIsNotAnObject), AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    private TargetsSelector LivingChildren => DSL.Alive(DSL.Children(DSL.Target));

    /// <summary>The units to control. An immune target is left out, but the units that it spawned are not.</summary>
    private TargetsSelector Possessed => DSL.UnitsWithoutTrait(
        DSL.If(DSL.HasTrait(DSL.Target, UnitTrait.Immune), LivingChildren, DSL.Target + LivingChildren), UnitTrait.Object);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (target.GetUnit(State) is not { } unit) return TargetingRule.TargetMatchesDynamicRule;
        var children = unit.GetChildrenUnits(State);
        bool isImmune = unit.HasTrait(UnitTrait.Immune), hasLivingChildren = children.Exists(child => child.IsAlive(State));
        // An immune target is not possessed itself, so it is worth choosing only for its living
        // children.
        if (isImmune && !hasLivingChildren) return TargetingRule.TargetMatchesDynamicRule;
        // The attack search, which has to simulate an effect, runs only for a unit without
        // children.
        return children.Count > 0 || GetPreferredAttackTarget(caster, unit) != null ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A share of the unit's initial attack, capped by maxDmg: an attack of 40 with a dmgPct of
        // 50 and a maxDmg of 15 gives 15, not 20. ActiveTarget makes the amount depend on the unit
        // that gets the override.
        var damage = DSL.Min(
            DSL.ConfigVar(Var.maxDmg, abilityState, Config),
            DSL.PercentageOf(DSL.StatAmount(DSL.ActiveTarget, StatType.Attack, StatPart.Initial), DSL.ConfigVar(Var.dmgPct, abilityState, Config)));
        // Only summons may walk to their victim; other units get 0 and attack from where they
        // stand. The canMove test in GetPreferredAttackTarget mirrors this rule and must change
        // with it.
        var movement = DSL.ConditionalAmount(DSL.HasTrait(DSL.Actor, UnitTrait.Summon), DSL.StatAmount(DSL.Actor, StatType.Movement), DSL.Zero);
        // Both effects must be present before the AI attacks, since they decide its targets and
        // its damage, and they are removed once it has finished.
        Execute(
            AddBondToCaster(EffectType.AttemptedPossession_Possessed, Possessed, DSL.One)
            + DSL.AddStatOverrideEffect(Possessed, EffectType.AttemptedPossession_DmgOverride, StatType.Attack, damage, isHidden: true)
            + DSL.PerformAIAttack(Possessed, allowOnlyMove: false, movement, DSL.Owner, GetAttackCustomUtility)
            + DSL.RemoveEffect(Possessed, EffectType.AttemptedPossession_DmgOverride)
            & DSL.RemoveEffect(Possessed, EffectType.AttemptedPossession_Possessed),
            entities);
    }

    /// <summary>
    /// Without a preferred target the result is null, so no custom utility is supplied.
    /// </summary>
    private UtilityDefinition? GetAttackCustomUtility((IEntity Unit, IEntity UtilityEntity) attack) =>
        GetPreferredAttackTarget(attack.UtilityEntity, attack.Unit) is { } target
            ? new UtilityDefinition(new OnlyCertainTargetUtility(target, takeDirectly: false))
            : null;

    /// <summary>The nearest target that the unit could attack while it is possessed. Other possessed units are chosen only when there is no other target.</summary>
    private IEntity? GetPreferredAttackTarget(IEntity caster, IEntity possessedUnit) => OperationProcessor.SimulateEffects(
        possessedUnit, EffectType.AttemptedPossession_Possessed,
        () =>
        {
            var attack = possessedUnit.GetNormalAttackType();
            var canMove = possessedUnit.HasTrait(UnitTrait.Summon) && DSL.CanMove(DSL.Get(possessedUnit)).ShouldTrigger(default, EventTriggerType.Custom);
            // A unit that can move is checked from all tiles it could reach, any other only from
            // its present position.
            var valid = canMove
                ? BattleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(possessedUnit, attack)
                : BattleQuery.GetValidTargets(possessedUnit, possessedUnit.GetUnitPosition(State), attack);
            var targets = new List<IEntity>(valid.AllTargets).FindAll(target => !target.HasTrait(UnitTrait.Object));
            // Possessed units are set aside while there is another choice: a free target wins even
            // if a possessed one is nearer. If only possessed ones remain, the full list is kept.
            var free = targets.FindAll(target => !target.IsTargetOfEffect(State, EffectType.AttemptedPossession_Possessed));
            if (free.Count > 0) targets = free;
            return targets.Count > 0 ? BattleQuery.GetNearestUnit(possessedUnit, targets) : null;
        },
        caster.Id);
}
