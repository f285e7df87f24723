using KalnCore;

namespace KalnBattle.AI;

/// <summary>Taunts adjacent enemies if the caster has enough health for their number. Enemies with an unused ability count more.</summary>
public sealed class TauntPlaybook() : Playbook<TauntAbility>(ActiveAbilityType.Taunt)
{
    private static readonly Fix64 _maxUtility = (Fix64)4 / 10, _unusedAbilityFactor = (Fix64)12 / 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count == 0) return new();
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var enemies = Ability.AdjacentEnemiesWithUsedAbility().Count(context)
            + Ability.AdjacentEnemiesWithUnusedAbility().Count(context) * _unusedAbilityFactor;
        // Without enemies the quotient is as large as possible, so the utility is below the minimum.
        var utility = Fix64.One - caster.GetComponent<HealthComponent>().RemainingPercentage() / enemies;
        return GenerateBucket(casterPosition, caster, utility, Fix64.One - _maxUtility);
    }
}
