using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

public sealed class ExemplarOfHateVisuals() : StyledAbilityVisuals(Element.Blood, "skull", Move.Curse);
public sealed class FightingRetreatVisuals() : StyledAbilityVisuals(Element.Plasma, "", Move.Curse);

/// <summary>Whoever is controlled hangs on a string, and turns to whom he will strike.</summary>
public sealed class MindControlVisuals() : StyledAbilityVisuals(Element.Psychic, "brain")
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

public sealed class OverwhelmingWrathVisuals() : StyledAbilityVisuals(Element.Blood, "", Move.Curse);
/// <summary>Light alone: a sign would hide whom it is to show.</summary>
public sealed class RevealVisuals() : StyledAbilityVisuals(Element.Holy, "", Move.Curse);

/// <summary>The way that the charge will take.</summary>
public sealed class HereWeComeVisuals() : StyledAbilityVisuals(Element.Nature, "", Move.Aim);
public sealed class GunnersKillOnSightVisuals() : StyledAbilityVisuals(Element.Steel, "eye", Move.Aim);
public sealed class HeavyRailRifleVisuals() : StyledAbilityVisuals(Element.Plasma, "dart", Move.Aim);
public sealed class BrunhalRocketLauncherVisuals() : StyledAbilityVisuals(Element.Blood, "rocket", Move.Aim);
/// <summary>Plasma covers the ground, and burns whoever treads there.</summary>
public sealed class MacroPlasmaIncineratorVisuals() : StyledAbilityVisuals(Element.Fire, "flame")
{
    protected override IEnumerator Show()
    {
        yield return Breathe("column");
        yield return Aim();
    }
}
public sealed class NeedsMorePokkaVisuals() : StyledAbilityVisuals(Element.Fire, "gun", Move.Aim);
public sealed class PrecisionShot_AimVisuals() : StyledAbilityVisuals(Element.Cold, "eye", Move.Aim);
public sealed class SeekerMissileFrequencyLockVisuals() : StyledAbilityVisuals(Element.Energy, "rocket", Move.Aim);

/// <summary>Gone, and fear stays behind.</summary>
public sealed class FearOfTheUnseenVisuals() : StyledAbilityVisuals(Element.Psychic, "skull")
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return Teleport();
    }
}
