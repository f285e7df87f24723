namespace KalnBattle;

/// <summary>The owner's normal attack gets additional hits. Those left over when the target dies hit another enemy.</summary>
public sealed class LightImUpAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    public TargetsSelector GetPossibleSecondaryTargets() =>
        DSL.Unobscured(DSL.Owner, DSL.Damageable(DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true))) - DSL.Target;

    public TargetsSelector GetSecondaryTarget() => DSL.PickRandomly(GetPossibleSecondaryTargets(), 1);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var damage = DSL.DrawnOnce(GetDamage(abilityState), entities);
        // The target is cached, because inside the second attack the event has another target.
        var first = DSL.Cache(DSL.Target, matchAbilityEntities: false);
        var second = DSL.Cache(GetSecondaryTarget(), matchAbilityEntities: false);
        return Strike(first, DSL.AttackHitsWithModifiers(DSL.Caster, DSL.Target, Constant(Const.nrOfHits)))
            & DSL.If(DSL.IsDead(first), Strike(second, DSL.NumLeftOverHits(first, AbilityType)));

        AbilityBehaviour Strike(TargetsSelector target, IAmountFormula hits) => DSL.Attack(
            DSL.Caster, target,
            DSL.AttackDamage(DSL.Owner, DSL.Target, damage, DSL.Direct(GetDamageProfile()), hits, AbilityType, new() { PreventHitModifiers = true }),
            new() { SourceAbility = AbilityType });
    }
}
