
namespace KalnBattle.AI;

/// <summary>Summons units where enough of them have room. A healthy caster demands more room than a wounded one.</summary>
public sealed class GetEmGrubbsPlaybook() : Playbook<GetEmGrubbsAbility>(ActiveAbilityType.GetEmGrubbs)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int tiles = Ability.GetSpawnTileSelector().SelectTiles(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count;
        return GenerateBucket(casterPosition, caster, tiles, GetMinSummonsToUse(caster));
    }

    private static int GetMinSummonsToUse(IEntity caster) => caster.GetStat(StatType.Health, StatPart.CurrentPct) switch { < 50 => 1, < 75 => 2, _ => 3 };
}
