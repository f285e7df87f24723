/*
 * Gives each power-up its own visuals on top of APowerUpVisuals. Three classes add steps in
 * ExecutePowerUpSpecificVisuals: the bomb falls and sends out a wave, the hero drops onto a tile
 * where a unit may die, and the resurrection shows a flyout. The others have no body and only bind
 * the inherited display to their types through Shows.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.PowerUp_Bomb)]
public sealed class PowerUp_BombVisuals : APowerUpVisuals
{
    protected override bool Shakes => true;

    protected override IEnumerator ExecutePowerUpSpecificVisuals()
    {
        // The place is the unit that has found the item, or the first target if that unit is gone.
        var place = Caster.IsNullOrDisposed() && HitTargets.Count > 0 ? PlaceOf(HitTargets[0]) : Caster;
        // The wave has to wait for the fall, so the seconds that ShowThing returns are used as the
        // pause.
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(place, Gesture.Fall));
        yield return Wave(place);
    }
}

/// <summary>The banner that summons a hero. Each hero has his own.</summary>
[Shows(TriggeredAbilityType.PowerUp_HeroSpawn, TriggeredAbilityType.PowerUp_HeroSpawn_OlbrechtPraetor, TriggeredAbilityType.PowerUp_HeroSpawn_SwordChampion)]
public sealed class PowerUp_HeroSpawnVisuals : APowerUpVisuals
{
    /// <summary>
    /// The look is found by the source of the group, or by Name if there is no source. A missing or
    /// empty Thing gives wings.
    /// </summary>
    protected override string Thing => Looks.Of(RootGroup.Source ?? Name).Thing is { Length: > 0 } thing ? thing : "wings";
    protected override string Sign => Thing;

    /// <summary>
    /// Drop is null until SetArt has run, so SetArt must come before the hero's visuals are played.
    /// </summary>
    public OrbitDrop Drop = null!;

    internal override void SetArt(Element element) => Drop = new(element, AbilityArt.Sound(Name, element));

    /// <summary>Lets the hero fall onto the tile, where another unit may die.</summary>
    protected override IEnumerator ExecutePowerUpSpecificVisuals()
    {
        var kill = GetStepMessage(StepType.DirectlyKillUnit);
        var victim = kill == null ? null : Utils.Board.Units.Get(kill.EntityId, skipPendingUnits: true);
        // The messages before the kill are played first, but the kill itself is held back until
        // the hero has dropped.
        if (victim is { IsDisposed: false }) yield return Utils.Flow.Execute.ExecuteAndWaitAbilityBeforeMessage(MainGroup, kill!.EntityId, kill);
        if (GetGroupMessage(GroupType.AddUnit) is not { } arrival) yield break;
        UnitView? hero = null;
        // The callback hands over the hero's view. If it isn't called, hero stays null and the
        // damage effect below is left out.
        yield return Drop.Play(Utils, arrival, unit => hero = unit);
        if (kill != null)
        {
            // The death animation starts before the kill message is executed. Only a tag value of
            // 1 counts as overkill; a missing tag gives 0.
            if (victim is { IsDisposed: false }) victim.PlayDeadOrOverkill(kill.Tags.GetValueOrDefault(TagKey.Unit_WasOverkilled) == 1);
            Utils.Flow.Execute.ExecuteMessage(kill);
            if (!hero!.IsNullOrDisposed()) Utils.Effects.Instantiate.InstantiateEffectAt(Drop.DamageVFX, hero, UnitViewPivotPoint.Base);
        }
        yield return Utils.Flow.Wait.WaitForManagedCoroutines();
    }
}

/// <summary>Revives a unit. If none is dead, the player gets points for a new one.</summary>
[Shows(TriggeredAbilityType.PowerUp_Resurrect)]
public sealed class PowerUp_RessurectVisuals : APowerUpVisuals
{
    protected override IEnumerator ExecutePowerUpSpecificVisuals()
    {
        if (Caster.IsNullOrDisposed()) yield break;
        // If both messages exist, the drafting points win, so no more than one flyout appears.
        if (GetStepMessage(StepType.ChangeResurrectDraftingPoints) != null) Utils.Actions.Flyout.ResurrectPoint(Caster.Position);
        else if (GetStepMessage(StepType.ChangePlayerReinforcement) != null) Utils.Actions.Flyout.ResurrectPointToReinforcement(Caster.Position);
    }
}

[Shows(TriggeredAbilityType.PowerUp_Armor), Shows(EffectType.PowerUp_Armor)]
public sealed class PowerUp_ArmorVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_Damage), Shows(EffectType.PowerUp_Damage)]
public sealed class PowerUp_DamageVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_Healing)]
public sealed class PowerUp_HealingVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_Health), Shows(EffectType.PowerUp_Health)]
public sealed class PowerUp_HealthVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_Hits), Shows(EffectType.PowerUp_Hits)]
public sealed class PowerUp_HitsVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_MeleeHits), Shows(EffectType.PowerUp_MeleeHits)]
public sealed class PowerUp_MeleeHitsVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_ReactivateAbility)]
public sealed class PowerUp_ReactivateAbilityVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_ReinforcementShield)]
public sealed class PowerUp_ReinforcementShieldVisuals : APowerUpVisuals;

[Shows(TriggeredAbilityType.PowerUp_Reinforcement)]
public sealed class PowerUp_ReinforcementVisuals : APowerUpVisuals;
