namespace KalnBattle;

/// <summary>Damages all adjacent enemies at the start of the owner's turn. Those of red and black affinity take double damage.</summary>
public sealed class AuraOfTheStarsAbility : BaseTriggeredAbility
{
    public static readonly List<UnitAffinity> AFFINITIES_DOUBLE_DAMAGE = [UnitAffinity.Red, UnitAffinity.Black];

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var near = DSL.Cache(DSL.AdjacentEnemies(DSL.Caster, unique: true));
        var doubled = DSL.UnitsWithAffinities(near, AFFINITIES_DOUBLE_DAMAGE);
        return DSL.AttackWithAbilityDamage(DSL.Owner, near - doubled, MinMaxDamage(abilityState), AbilityType, DamageType.Magical)
            & DSL.AttackWithAbilityDamage(DSL.Owner, doubled, DSL.Double(MinMaxDamage(abilityState)), AbilityType, DamageType.Magical);
    }
}
