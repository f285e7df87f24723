
/*
 * Walks the line tile by tile and executes each step before it looks at the next tile, so later
 * checks see the changed board. An occupied tile is attacked first, then its unit is pushed.
 */
namespace KalnBattle;

/// <summary>Charges in a straight line. With a couched lance the damage rises with every tile of the run-up.</summary>
public sealed class TournamentChargeAbility() : ALineChargeAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy | TargetingRule.CasterCanMove),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var caster = entities.Caster;
        // Taken before the loop, because the caster's main tile changes as it advances.
        var startVector = DSL.VectorFromAdjacentTo(DSL.Get(caster.GetMainTile(State)), DSL.Get(entities.Target));
        var line = GetAllTilesInLine().Select(entities);
        for (var i = 0; i < line.Count && caster.IsAlive(State) && line[i].IsWalkable(); i++)
        {
            if (!line[i].IsEmptyOrSteppable(State))
            {
                Attack(line[i], i, abilityState, entities);
                if (Push(line[i], entities, startVector)) continue;
                // The push failed, but the attack may have emptied the tile. In that case the
                // caster enters it with the move below.
                if (caster.IsDead(State) || !line[i].IsEmptyOrSteppable(State)) return;
            }
            if (!Move(caster, line[i])) return;
        }
    }

    /// <param name="i">The number of tiles of the run-up.</param>
    public void Attack(IEntity tile, int i, AbilityState abilityState, AbilityEntities entities)
    {
        // The first tile has i = 0 and adds nothing. With extraDmg_2 at 5, an enemy on the third
        // tile (i = 2) takes 10 more.
        var runUp = DSL.Multiply(DSL.Direct(i), DSL.ConfigVar(TriggeredAbilityType.CouchedLance, DSL.Caster, Var.extraDmg_2));
        var enemies = DSL.Cache(DSL.Enemies(DSL.Caster, DSL.Units(DSL.Get(tile), unique: false)));
        Execute(DSL.AttackWithAttackDamage(DSL.Caster, enemies, DSL.Sum(DmgDamage(abilityState), runUp), AbilityType), entities);
    }
}
