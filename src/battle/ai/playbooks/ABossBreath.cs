
/*
 * Scores a position for a cone ability by the number of different enemies on the cone's tiles.
 */
namespace KalnBattle.AI;

/// <summary>Lets a boss breathe from the position where it hits the most enemies.</summary>
public abstract class ABossBreathPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : ABossBreathAbility
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.Units(Ability.ConeTiles(), unique: true));
        // The context holds the tiles of the position under test, so the caster need not stand
        // there yet.
        int hit = enemies.SelectUniqueUnits(new AbilityEntities(casterTiles: casterPosition.Tiles)).Count;
        return GenerateBucket(casterPosition, caster, hit, minUtility: 1);
    }
}
