using KalnBattle;

namespace KalnClient;

/// <summary>Describes the chosen ability, and what the next tap does.</summary>
internal sealed class AbilityHints(KalnAbilitySelectionHud ring, IVisualBattleQuery query, BoardSelection selection)
{
    private const string Walk = "Walk";

    /// <param name="What">What has to be tapped, or what the tap does. It is the end of the text's key.</param>
    /// <param name="IsAgain">Whether the target was tapped before, so that this tap carries out the action.</param>
    private readonly record struct Tap(string What, bool IsAgain = false);

    /// <param name="isConfirmable">Whether a second tap on the ability's icon uses it.</param>
    public (string Name, string Hint) Describe(IUnitAbility ability, bool isConfirmable)
    {
        var next = GetNextTap(ability, isConfirmable);
        if (!next.IsAgain && selection.Unreachable is var (_, why)) return (why.ToUpperInvariant(), HudTexts.Get("UI/BattleHUD_AbilityHint_" + next.What));
        var warning = next.IsAgain ? selection.Warning : null;
        // The warning that an enemy takes aim at the hero's tile is shown while he can still leave it and no other tile is chosen.
        if (warning == null && selection is { Aim: var (marked, words, advice), SelectedUnit: { } hero, IsPulled: false } && ability.IsRegularAttack && !next.IsAgain
            && query.UnitTile(hero) == marked && (selection.SelectedTile ?? marked) == marked && !hero.DidFinishMoving() && !IsHeld(hero))
            return (words.ToUpperInvariant(), HudTexts.Get("UI/BattleHUD_AbilityHint_" + advice));
        // The player has read the warning about the hero's present tile before he chose a target.
        var isLeaving = next.IsAgain && selection is { SelectedUnit: { } walker, SelectedTile: { } goal } && goal != query.UnitTile(walker);
        // If a friend would attack on the hero's order while the ground is dangerous, the title names that attack, because nothing else tells of it. The hint below the title still warns of the ground.
        var isOrderFromDanger = next.IsAgain && selection.Order != null && (selection.IsOrderFromDanger || warning == null && selection.Danger != null);
        var name = (isOrderFromDanger ? selection.Order : warning) ?? selection.Danger ?? (next.What == Walk ? selection.Ground ?? selection.Shot ?? TellCrowdedTile() ?? TellWeakeningGround() ?? HudTexts.Get("UI/BattleHUD_Walk")
            : (next.IsAgain && selection.LetsTargetRise ? HudTexts.Get("UI/BattleHUD_Rises") : null) ?? (ability.IsRegularAttack ? TellTooNear() ?? TellBlock() ?? TellOverkill(ability) : null) ?? (next.IsAgain ? selection.Order : null) ?? (isLeaving ? selection.Shot : null) ?? TellWeakeningGround() ?? TellGain(ability) ?? TellWalk(ability) ?? HudTexts.AbilityName(ability));
        var isDangerous = selection.Danger != null || selection is { Ground: not null, IsPulled: false } && next.What == Walk;
        if (isDangerous && next.What == Walk) next = new("Tile", IsAgain: true);
        var isDoubted = isDangerous || warning != null || selection is { AskedTarget: not null, IsDoubted: true };
        var isElsewhere = selection is { IsElsewhere: true, MarkedTarget: not null, AskedTarget: null } && next.IsAgain;
        if (isElsewhere && warning == null && selection.Danger == null) name = HudTexts.Get("UI/BattleHUD_NotFromThere");
        var hint = selection is { IsPulled: true, Danger: null } ? "Lift" : !next.IsAgain ? next.What : isDoubted && !isDangerous && warning == null && ability.IsRegularAttack && TellTooNear() != null ? "StepBack" : isElsewhere ? selection.SelectedUnit is { } unit && query.UnitTile(unit) == selection.SelectedTile ? "Stays" : "GoesElsewhere" : isDoubted ? "Sure_" + next.What
            : WhyNotFromHere(ability) ?? (HasOtherPlaces(ability) ? "AgainOrTile" : next.What == "Enemy" && !ability.IsRegularAttack ? "Again_Use" : "Again_" + next.What);
        if (isOrderFromDanger) hint = "Sure_Danger";
        if (hint == Walk && FindTargets(ability, selection.SelectedTile).Count > 0) hint = "WalkOrAim";
        return (name.ToUpperInvariant(), HudTexts.Get("UI/BattleHUD_AbilityHint_" + hint));
    }

    /// <returns>The damage that enemies could deal to the hero; null while the player is still looking for a target of an ability.</returns>
    public string? TellThreat(IUnitAbility ability) => ability.IsRegularAttack || (selection.AskedTarget ?? selection.MarkedTarget) != null ? selection.TellThreat?.Invoke() : null;

    private Tap GetNextTap(IUnitAbility ability, bool isConfirmable)
    {
        if (selection.SelectedUnit is not { } unit || ability.ActiveAbility is not { } active) return new("Attack");
        if ((selection.AskedTarget ?? selection.MarkedTarget) is { } chosen) return new(NameTarget(chosen, unit, ability), IsAgain: true);
        if (active.IsSelfCasting && isConfirmable)
        {
            // The ability is used from the marked tile, on which the tick lies.
            if (ring.GetInvalidSelfCastingReason(ability).Type == TargetingRule.None) return new(selection.SelectedTile is { } place && place != query.UnitTile(unit) ? "Tile" : "Ability", IsAgain: true);
            // There is no target anywhere: no unit is wounded, or no tile is burning.
            if (query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets.Count == 0) return new("Useless");
            // For an ability that hits all enemies around, the player can tap an enemy to which the hero then moves.
            return new(active.IsEnemyTargeting ? "Enemy" : "Elsewhere");
        }
        var isAimed = ability.IsRegularAttack || active.IsAimedAtSomebody;
        var isNobodyInReach = query.IsNobodyInReach(unit, ability);
        var isElsewhere = selection.SelectedTile is { } tile && tile != query.UnitTile(unit);
        // For an ability with a target, the chosen tile is only the place from which it is used, so the hint asks for the target.
        if (isElsewhere && (!isAimed || isNobodyInReach || ability.IsRegularAttack)) return isAimed ? new(Walk) : new("Tile", IsAgain: true);
        if (unit.IsAbilityBlocked(active.Type)) return new(IsHeld(unit) ? "Held" : "Blocked");
        if (isNobodyInReach && query.IsWastedOnAllFriends(unit, active.Type)) return new("NoStrike");
        if (isNobodyInReach && query.IsNeededByNobody(unit, active.Type)) return new("Useless");
        if (isNobodyInReach) return new(unit.DidFinishMoving() || active.AllowedOnlyBeforeMove || IsHeld(unit) ? "Nobody" : "Move");
        if (!isAimed) return new(active.IsTileTargeting ? "Tile" : "Friend");
        if (ability.IsRegularAttack && !ring.HasEligibleTarget(ability)) return new("Attack");
        var targets = query.GetValidTargets(unit, new UnitPosition(ring.TileToActFrom), active.Type).AllTargets;
        if (ability.IsRegularAttack)
            return new(query.ShouldLeave(unit) && !(targets is [var last] && query.WouldWin(unit, last)) ? "Enemy" : query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).AllTargets.Count > targets.Count ? "AtOnce" : "Strike");
        if (isElsewhere) return new(targets.All(it => it == unit) ? "NobodyThere" : active.IsEnemyTargeting ? "Enemy_There" : "Friend_There");
        if (active.IsEnemyTargeting) return new("Enemy");
        return new(!targets.Contains(unit) ? "Friend" : targets.Count > 1 ? "FriendOrSelf" : "Self");
    }

    /// <summary>The possible targets from the chosen tile. A tap on one of them marks it, to be attacked from there, even if another tile would be better.</summary>
    private List<IEntity> FindTargets(IUnitAbility ability, IEntity? tile) => selection.SelectedUnit is { } unit && tile != null && !unit.DidAttack() && ability.ActiveAbility is { } active
        ? query.GetValidTargets(unit, new UnitPosition(tile), active.Type).AllTargets : [];

    /// <summary>Whether the unit can't move to any tile, for instance because of vines or enemies around it.</summary>
    private bool IsHeld(IEntity unit) => query.GetMovableTilesFor(unit).All(tile => tile == query.UnitTile(unit));

    private string NameTarget(IEntity target, IEntity unit, IUnitAbility ability)
    {
        if (target == unit) return "Hero";
        var there = query.ClickableUnit(target) ?? target;
        if (there.IsTile()) return "Tile";
        var isEnemy = ability.IsRegularAttack || ability.ActiveAbility is { IsEnemyTargeting: true } || query.GetEnemyPlayerIds(unit.GetCurrentOwnerEntityId()).Contains(there.GetCurrentOwnerEntityId());
        return isEnemy ? "Enemy" : "Friend";
    }

    /// <summary>Whether the player could choose another tile to reach the target than the one that is suggested.</summary>
    private bool HasOtherPlaces(IUnitAbility ability) =>
        selection is { MarkedTarget: { } target, AskedTarget: null, SelectedUnit: { } unit } && ability.ActiveAbility is { } active && target != unit && !unit.IsMachine()
        && query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, active.Type).TargetsByPosition.Values.Count(targets => targets.Contains(target)) > 1;

    /// <summary>Explains that a shooter beside an enemy has to step back first; null in other cases.</summary>
    private string? WhyNotFromHere(IUnitAbility ability)
    {
        if (selection is not { MarkedTarget: not null, AskedTarget: null, SelectedUnit: { } unit, SelectedTile: { } tile } || !ability.IsRegularAttack || unit.IsMachine() || !unit.HasRangedWeapon()) return null;
        return query.UnitTile(unit) is { } here && here != tile && IsTooNear(unit, here) && !IsTooNear(unit, tile) ? "StepsBack" : null;
    }

    /// <summary>Warns that a shooter can only fight hand to hand from the selected tile, because an enemy stands beside it.</summary>
    private string? TellCrowdedTile() => selection is { SelectedUnit: { } unit, SelectedTile: { } tile } && unit.IsUnit() && !unit.DidAttack() && unit.HasRangedWeapon() && tile != query.UnitTile(unit) && IsTooNear(unit, tile)
        ? HudTexts.Get("UI/BattleHUD_NoShotThere") : null;

    private bool IsTooNear(IEntity shooter, IEntity from) => query.GetAttackWeaponForDefaultNormalAttack(shooter, from).Value is { IsMelee: true };

    /// <summary>Explains that the hero has to move before he can use the ability.</summary>
    /// <returns>Null if the ability can be used from the present tile.</returns>
    private string? TellWalk(IUnitAbility ability) =>
        !ability.IsRegularAttack && selection is { MarkedTarget: { } target, AskedTarget: null, SelectedUnit: { } unit, SelectedTile: { } tile } && !unit.IsMachine()
        && query.UnitTile(unit) is { } here && here != tile && !FindTargets(ability, here).Contains(target) ? HudTexts.Get("UI/BattleHUD_WalksFirst") : null;

    /// <returns>Null if the hero stands there already, or if the ground does not weaken him.</returns>
    private string? TellWeakeningGround() => selection is { SelectedUnit: { } unit, SelectedTile: { } tile } && unit.IsUnit() && tile != query.UnitTile(unit) && query.FindWeakeningGround(tile, unit) is { } ground
        ? HudTexts.Get($"UI/BattleHUD_Ground_{ground}") : null;

    /// <summary>Tells the chance that the target survives by blocking. Without that explanation the forecast would seem too low.</summary>
    private string? TellBlock()
    {
        if ((selection.AskedTarget ?? selection.MarkedTarget) is not { } target || selection.SelectedUnit is not { } unit || unit.IsMachine() || unit.IsMultiTileUnit() || !target.IsUnit()) return null;
        var chance = query.GetPrediction(unit, target, ring.TileToActFrom).SavingBlockChance;
        return chance > 0 ? HudTexts.Get("UI/BattleHUD_MayBlock", ("CHANCE", $"{chance}")) : null;
    }

    /// <summary>Explains the icon for an overkill, which new players don't know.</summary>
    private string? TellOverkill(IUnitAbility ability)
    {
        if (selection.SelectedUnit is not { } unit || unit.IsMachine() || unit.IsMultiTileUnit()) return null;
        var target = selection.AskedTarget ?? selection.MarkedTarget ?? (FindTargets(ability, ring.TileToActFrom) is [var only] ? only : null);
        return target.IsUnit() && query.GetPrediction(unit, target, ring.TileToActFrom).WillBeOverkill() ? HudTexts.Get("UI/BattleHUD_Overkills") : null;
    }

    /// <summary>Explains what changes the damage to the marked target. It is more precise than the ability's description.</summary>
    /// <returns>Null if neither high ground, nor a trench, nor an enemy beside a shooter changes the damage.</returns>
    private string? TellGain(IUnitAbility ability)
    {
        if (selection.SelectedUnit is not { } unit || unit.IsMachine() || unit.IsMultiTileUnit() || ability.ActiveAbility is not { IsEnemyTargeting: true } active) return null;
        // Abilities that hit all around have no single target, so an enemy beside the hero is used.
        if ((active.IsSelfCasting && ring.TileToActFrom is { } place ? query.FindEnemyBeside(unit, place) : selection.AskedTarget ?? selection.MarkedTarget) is not { } target || !target.IsUnit()) return null;
        // The damage of many abilities does not depend on the position.
        var modifiers = ability.IsRegularAttack ? query.GetPrediction(unit, target, ring.TileToActFrom).Modifiers : query.FindModifiers(unit, target, ring.TileToActFrom, active.Type);
        return Tell(DamageModifierSource.Trench, "UI/BattleHUD_IntoTrench") ?? Tell(DamageModifierSource.RangedInMelee, "UI/BattleHUD_EnemyBeside") ?? Tell(DamageModifierSource.Elevation, "UI/BattleHUD_FromAbove");

        string? Tell(DamageModifierSource source, string term) =>
            modifiers?.Find(it => it.ModifierSourceType == source && it.Multiplier is not null and not 0).Multiplier is { } bonus ? HudTexts.Get(term, ("BONUS", $"{Math.Abs(bonus)}")) : null;
    }

    /// <summary>Explains that a shooter beside an enemy has fewer hits, because the forecast would look wrong.</summary>
    /// <returns>Null in all other cases.</returns>
    private string? TellTooNear()
    {
        if (selection.SelectedUnit is not { } unit || !unit.HasRangedWeapon() || query.GetAttackWeaponForDefaultNormalAttack(unit, ring.TileToActFrom).Value is not { IsMelee: true } weapon) return null;
        var usual = unit.GetComponent<WeaponsComponent>().Weapons.Where(it => it.IsRanged).Max(it => query.GetUsualHits(unit, it));
        var hits = query.GetUsualHits(unit, weapon);
        return usual > hits ? HudTexts.Get("UI/BattleHUD_TooNear", ("HITS", $"{hits}"), ("USUAL_HITS", $"{usual}")) : null;
    }
}
