using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

/// <summary>From now on they have eyes for nobody else.</summary>
[Shows(ActiveAbilityType.Taunt)]
public sealed class TauntVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return TurnHere(GetRemainingEffectActivationsFor(EffectType.Taunted_OnlySpecificTargets));
    }
}

/// <summary>Its light will fall there. The sign lies on the ground, also where somebody stands: it hides no face.</summary>
[Shows(ActiveAbilityType.TheLantern)]
public sealed class TheLanternVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var places = GetConcerned().FindAll(other => other.How is Concern.Harm or Concern.Ground && !other.Message.WasExecuted).ConvertAll(other => other.Element is AUnitView { MainTile: { } tile } ? tile : other.Element);
        yield return Aim();
        foreach (var place in places) ShowThing("lantern", place, Gesture.Lie, 0.55f);
    }
}

/// <summary>Ring by ring away from the caster.</summary>
[Shows(ActiveAbilityType.TheWailingDoomStrikes)]
public sealed class TheWailingDoomStrikesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Aim(place => Utils.Board.Geometry.GetDistance(Caster, place));
}

/// <summary>From his right to his left.</summary>
[Shows(ActiveAbilityType.TheWailingDoomSweeps)]
public sealed class TheWailingDoomSweepsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Aim(place => -AngleOf(place));
}

/// <summary>Takes the wrath of all machines, and will let it go at once.</summary>
[Shows(ActiveAbilityType.SolarAtomizer)]
public sealed class SolarAtomizerVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingUnits(EffectType.MachineVengeance));
        yield return Aim();
    }
}

[Shows(ActiveAbilityType.Duel)]
public sealed class DuelVisuals : CurseAbilityVisuals;

/// <summary>Those who will strike flash in its colour, the victim is marked, and then they strike.</summary>
[Shows(ActiveAbilityType.EnemyOfTheCrown)]
public sealed class EnemyOfTheCrownVisuals : CurseAbilityVisuals
{
    [FromView] public float AttackDelay = 0.15f;

    protected override IEnumerator Show()
    {
        foreach (var call in GetGroupMessages(GroupType.User_UseAbility))
            if (Utils.Board.Units.Get(call.EntityId, skipPendingUnits: true) is { IsDisposed: false } called) BattleFeel.Mended(called, Element);
        yield return base.Show();
        yield return Utils.Flow.Wait.WaitForSeconds(AttackDelay);
    }
}

[Shows(ActiveAbilityType.GlimbrassCage)]
public sealed class GlimbrassCageVisuals() : AddressingVisuals(Move.Curse);
[Shows(ActiveAbilityType.TargetingProtocols)]
public sealed class TargetingProtocolsVisuals() : AddressingVisuals(Move.Aim);
[Shows(ActiveAbilityType.TheWrathOfUlveshUnleashed)]
public sealed class TheWrathOfUlveshUnleashedVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.ValkyrieStrike)]
public sealed class ValkyrieStrikeVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.ZavrithsFirestorm)]
public sealed class ZavrithsFirestormVisuals : AimAbilityVisuals;
