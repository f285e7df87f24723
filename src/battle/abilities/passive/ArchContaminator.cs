/*
 * Works out the damage for each adjacent enemy separately, because it depends on that enemy's
 * maximum health and on whether it is a summon.
 */
namespace KalnBattle;

/// <summary>Damages all adjacent enemies at the start of the owner's turn. Summoned units take double damage.</summary>
public sealed class ArchContaminatorAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentEnemies(DSL.Owner, unique: true),
        enemy => DSL.AttackWithAbilityDamage(
            DSL.Owner, enemy, Damage(enemy, abilityState), GetDamageProfile(), Math.Max(GetHits(), 1), TriggeredAbilityType.ArchContaminator));

    private IAmountFormula Damage(TargetsSelector enemy, AbilityState abilityState)
    {
        // The share is a random percentage of maximum health. With base damage 30, maximum health
        // 200 and a share of 10, the damage is 30 + 20 = 50, or 100 against a summon.
        var share = DSL.RandomAmount(Constant(Const.extraDmgPct), Constant(Const.extraDmgPct_2));
        var damage = DSL.Sum(MinMaxDamage(abilityState), DSL.PercentageOf(DSL.StatAmount(enemy, StatType.Health, StatPart.Maximum), share));
        return DSL.Multiply(damage, DSL.ConditionalAmount(DSL.HasTrait(enemy, UnitTrait.Summon), DSL.Two, DSL.One));
    }
}
