using KalnCore;

namespace KalnBattle.AI;

/// <summary>Blows the horn when enough dark friends and light enemies are in range. A badly wounded caster needs fewer of them.</summary>
public sealed class HornOfDespairPlaybook() : Playbook<HornOfDespairAbility>(ActiveAbilityType.HornOfDespair)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        var inRange = Ability.TilesInRange();
        int friends = Ability.FriendlyDarkUnits(inRange).Count(context), enemies = Ability.EnemyLightUnits(inRange).Count(context);
        int all = friends + Ability.EnemyLightUnits(DSL.AllTiles()).Count(context);
        if (all == 0) return new();
        int share = (friends + enemies) * 100 / all;
        if (share <= (caster.GetStat(StatType.Health, StatPart.CurrentPct) > 50 ? 65 : 30)) return new();
        return GenerateBucket(casterPosition, caster, friends + (Fix64)enemies * 99 / 100);
    }
}
