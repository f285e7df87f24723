
namespace KalnBattle.AI;

/// <summary>Uses the ability when at least three fires and armoured enemies are in range. The larger the shield, the better the position.</summary>
public sealed class FlameShieldPlaybook() : Playbook<FlameShieldAbility>(ActiveAbilityType.FlameShield)
{
    private const int MinSources = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var armoured = Ability.EnemiesInRadiusWithArmor().SelectUniqueUnits(context);
        if (Ability.FireTilesAmountInRadius().Calculate(context) + armoured.Count < MinSources) return new();
        int shield = Ability.ShieldHpFromFire(abilityState).Calculate(context);
        foreach (var enemy in armoured)
            shield += Ability.HpForArmor() * Math.Min(Ability.ArmorToSteal(abilityState), enemy.GetStat(StatType.Armor, StatPart.Current));
        return GenerateBucket(casterPosition, caster, shield);
    }
}
