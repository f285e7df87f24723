/*
 * Connects the battle's ability ring to the rest of the HUD. Both public show methods end in
 * ShowAbilities, and most of the others pass their call straight to the ring. A tap comes back
 * through OnAbilitySelected, which either lets the ring explain a refusal or raises AbilityTapped
 * or AbilitySelfCasted. The normal attack's picture and piercing values all start from the weapon
 * that GetWeapon finds for the attacker and its tile.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The ring of abilities
public sealed partial class KalnGameHud
{
    public void InitAbilitySelectionHud(BoardSelection boardSelection) => _abilitySelectionHud.SetBoardSelection(boardSelection);

    public void ShowAbilitySelectionHud(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities) =>
        ShowAbilities(attacker, attackerTile, usableAbilities, selectFirst: false);

    public void ShowAbilitySelectionHudAndSelect(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> usableAbilities) =>
        ShowAbilities(attacker, attackerTile, usableAbilities, selectFirst: true);

    public void HideAbilitySelectionHud() => _abilitySelectionHud.Hide();
    public void SelectAbilityInHud(IUnitAbility ability) => _abilitySelectionHud.SelectIfPossible(ability);
    public void DescribeSelectedAbility() => _abilitySelectionHud.DescribeSelected();
    public void FlyoutNoTargetsInRange(IUnitAbility ability) => _abilitySelectionHud.FlyoutNoTargetsInRange(ability);
    public void FlyoutReduceAmmo(IUnitAbility ability) => _abilitySelectionHud.FlyoutReduceAmmo(ability);

    public Sprite? GetNormalAttackSprite(IEntity attacker, IEntity? attackerTile) =>
        GetWeapon(attacker, attackerTile) is { } weapon ? KalnVisuals.NormalAttackSprite(weapon) : null;

    /// <summary>
    /// Needs the weapon's damage profile and the traits of the attacker's view; if either is
    /// missing, the result is 0.
    /// </summary>
    public int GetNormalAttackPiercingRatio(IEntity attacker, IEntity? attackerTile) =>
        GetWeapon(attacker, attackerTile) is { DamageProfile: { } profile } && _kalnGameViews?.GetActor(attacker.Id)?.Traits is { } traits
            ? StaticBattleRules.Damage.GetPiercingRatio(profile, [.. traits]) : 0;

    /// <summary>
    /// The bonus comes from the attacker's view, and the weapon only decides whether the melee or
    /// the ranged one counts.
    /// </summary>
    public int GetNormalAttackExtraPiercingRatio(IEntity attacker, IEntity? attackerTile) =>
        GetWeapon(attacker, attackerTile) is { } weapon && _kalnGameViews?.GetActor(attacker.Id) is { } unit
            ? weapon.IsMelee ? unit.ExtraPierceMeleeModification : unit.ExtraPierceRangedModification : 0;

    /// <summary>Uses the ability, selects it, or tells why neither is possible.</summary>
    public void OnAbilitySelected(IUnitAbility ability, KalnAbilitySelectionHud.AbilityState abilityState)
    {
        var ring = _abilitySelectionHud;
        // The order matters: the first four checks come before the one for Disabled, so a disabled
        // ability still explains a block, cooldown, lack of ammo or lack of targets, and is
        // ignored only otherwise. The self-cast check applies only to a Confirmable ability, since
        // other states merely report the tap.
        if (ability.IsBlocked) ring.ShowBlocked(ability);
        else if (ability.IsInCooldown) ring.ShowCooldown(ability);
        else if (!ability.HasEnoughAmmo) ring.ShowNotEnoughAmmo(ability);
        else if (ring.HasNoValidTargetsOnBoard(ability)) ring.FlyoutNoTargetsOnBoard(ability);
        else if (abilityState == KalnAbilitySelectionHud.AbilityState.Disabled) return;
        else if (ring.GetInvalidCasterReason(ability) is { Type: not TargetingRule.None } caster) ring.ShowInvalid(ability, caster);
        else if (abilityState != KalnAbilitySelectionHud.AbilityState.Confirmable) AbilityTapped?.Invoke(ability);
        else if (ring.GetInvalidSelfCastingReason(ability) is { Type: not TargetingRule.None } target) ring.ShowInvalid(ability, target);
        else AbilitySelfCasted?.Invoke(ability);
    }

    private void ShowAbilities(IEntity attacker, IEntity? attackerTile, List<IUnitAbility> abilities, bool selectFirst)
    {
        // With the toggle on, nothing is opened, but a ring that is already visible isn't hidden
        // either.
        if (!IsOn(FeatureToggle.BattleUI_HideAbilityButtons)) _abilitySelectionHud.Show(attacker, attackerTile, abilities, selectFirst);
    }

    /// <summary>
    /// Null without a battle query or a weapon, which callers turn into no sprite or 0.
    /// </summary>
    private WeaponProfile? GetWeapon(IEntity attacker, IEntity? attackerTile) => _visualBattleQuery?.GetAttackWeaponForDefaultNormalAttack(attacker, attackerTile)?.Value;
}
