/*
 * Scores a target area by its size and by the enemies beside its free tiles.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers large areas with free tiles next to enemies.</summary>
public sealed class MacroPlasmaIncineratorPlaybook() : Playbook<MacroPlasmaIncineratorAbility>(ActiveAbilityType.MacroPlasmaIncinerator)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            // Starts at 1, then adds 1 per tile and the adjacent enemies of each free tile. Three
            // tiles, one of them free beside two enemies, give 1 + 3 + 2 = 6. An enemy beside two
            // free tiles counts twice.
            int score = 1;
            foreach (var tile in Ability.GetTargetAreaTiles().SelectTiles(context))
            {
                score++;
                if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
                    score += Query.GetAdjacentEnemies(tile, caster).Count;
            }
            return score;
        }
    }
}
