using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

/// <summary>Whoever is controlled hangs on a string, and turns to whom he will strike.</summary>
[Shows(ActiveAbilityType.MindControl)]
public sealed class MindControlVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var victim = GetInitialTarget() as UnitView;
        PersistentLineRenderer? line = null;
        if (!victim!.IsNullOrDisposed() && !Caster!.IsNullOrDisposed()) line = Utils.Effects.Instantiate.ShowLineRendererBetween(Caster, victim!, AbilityArt.Line(Element));
        try
        {
            yield return Curse();
            if (Utils.Stream.Info.GetUnit(TagKey.Custom_Unit_Id) is { } other && !victim!.IsNullOrDisposed()) yield return Utils.Actions.Rotate.WaitForUnitRotation(victim, other);
        }
        finally
        {
            if (line != null) Destroy(line.SceneObject);
        }
    }
}

/// <summary>Plasma covers the ground, and burns whoever treads there.</summary>
[Shows(ActiveAbilityType.MacroPlasmaIncinerator)]
public sealed class MacroPlasmaIncineratorVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Breathe("column");
        yield return Aim();
    }
}

/// <summary>Gone, and fear stays behind.</summary>
[Shows(ActiveAbilityType.FearOfTheUnseen)]
public sealed class FearOfTheUnseenVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return Teleport();
    }
}

[Shows(ActiveAbilityType.ExemplarOfHate)]
public sealed class ExemplarOfHateVisuals : CurseAbilityVisuals;
[Shows(ActiveAbilityType.FightingRetreat)]
public sealed class FightingRetreatVisuals : CurseAbilityVisuals;

/// <summary>The way that the charge will take.</summary>
[Shows(ActiveAbilityType.HereWeCome)]
public sealed class HereWeComeVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.GunnersKillOnSight)]
public sealed class GunnersKillOnSightVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.HeavyRailRifle)]
public sealed class HeavyRailRifleVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.BrunhalRocketLauncher)]
public sealed class BrunhalRocketLauncherVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.NeedsMorePokka)]
public sealed class NeedsMorePokkaVisuals : AimAbilityVisuals;
[Shows(ActiveAbilityType.OverwhelmingWrath)]
public sealed class OverwhelmingWrathVisuals() : AddressingVisuals(Move.Curse);
[Shows(ActiveAbilityType.PrecisionShot_Aim)]
public sealed class PrecisionShot_AimVisuals : AimAbilityVisuals;

/// <summary>Light alone: a sign would hide whom it is to show.</summary>
[Shows(ActiveAbilityType.Reveal)]
public sealed class RevealVisuals : CurseAbilityVisuals;
[Shows(ActiveAbilityType.SeekerMissileFrequencyLock)]
public sealed class SeekerMissileFrequencyLockVisuals : AimAbilityVisuals;
