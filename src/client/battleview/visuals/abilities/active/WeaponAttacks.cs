using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What strikes from near, shoots, or falls from the sky

/// <summary>As many blows as the victim can take, and one for everybody around.</summary>
public sealed class BloodyFuryVisuals() : StyledAbilityVisuals(Element.Blood, "axe", Move.Blow);

/// <summary>A claw at the end of a cord, which its owner throws.</summary>
public sealed class CordClawVisuals() : StyledAbilityVisuals(Element.Toxic, "claw")
{
    protected override bool IsHurled => true;
    protected override IEnumerator Show() => Salvo(0.1f);
}

/// <summary>Two claws close around the victim, and throw off all who stand near.</summary>
public sealed class CrushingClawsVisuals() : StyledAbilityVisuals(Element.Blood)
{
    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Close);
        Push();
    }
}

public sealed class FlailSwingVisuals() : SwingingVisuals(Element.Steel, "flail");

public sealed class MartialInspirationVisuals() : StyledAbilityVisuals(Element.Holy, "sword", Move.Blow);

/// <summary>One attack after the other, and then its price or its reward.</summary>
public sealed class UlcrathVisuals() : StyledAbilityVisuals(Element.Blood, "scythe")
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Suffer();
    }
}

/// <summary>The blade shows for which kind of attack it is held from now on.</summary>
public sealed class CorranditeGreatswordVisuals : StyledAbilityVisuals
{
    protected override string Thing => "sword";

    protected override IEnumerator Show()
    {
        var isStrike = RootGroup.GetGroupMessage(GroupType.Effect_Refresh)?.Source == nameof(EffectType.CorranditeGreatswordStrike);
        Utils.Actions.Animate.SetAnimatorAbilityBool(Caster, "Strike", isStrike);
        ShowThing(Caster, isStrike ? Gesture.Fall : Gesture.Round);
        yield return Utils.Flow.Wait.WaitForSeconds(PropMotion.TimesOf(Gesture.Round).Ends);
    }
}

public sealed class BasiliskBarrageVisuals() : StyledAbilityVisuals(Element.Fire)
{
    protected override string Sign => "snake";
    [FromView] public float StaggerDelay = 0.2f;
    protected override IEnumerator Show() => Bombard(StaggerDelay);
}

public sealed class IncendiaryShellsVisuals() : StyledAbilityVisuals(Element.Fire)
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>Whatever flies off reaches those around as well.</summary>
public sealed class GarrotvineCannonVisuals() : StyledAbilityVisuals(Element.Nature, "spike", Move.Splash);

/// <summary>A hail of shots that nobody can count, the shooter among its victims.</summary>
public sealed class PokkaPokkaPokkaVisuals() : StyledAbilityVisuals(Element.Fire, "shell")
{
    [FromView] public float shakeAmount = 0.5f;
    private const float Pause = 0.03f;
    private const int LeastShots = 9;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake(shakeAmount);
        // Most of them find nobody.
        if (HitTargets.Count > 0) yield return Spray(PlaceOf(HitTargets[0]), LeastShots - HitTargets.Count, 0.05f);
        yield return Salvo(Pause);
        yield return Suffer();
    }
}

public sealed class GloomdartVisuals() : StyledAbilityVisuals(Element.Psychic, "dart")
{
    private const float WholeTime = 0.135f, LeastPause = 0.01f;
    protected override IEnumerator Show() => Salvo(WholeTime / Math.Max(1, HitTargets.Count) + LeastPause);
}

/// <summary>It bursts where it lands, and sets fire to what lies around.</summary>
public sealed class DaemonicOrdnanceVisuals() : StyledAbilityVisuals(Element.Fire, "shell")
{
    protected override IEnumerator Show() => Lay("crash", fromFirst: true);
}

public sealed class BrazierOfHolyFireVisuals() : StyledAbilityVisuals(Element.Holy, "lantern")
{
    protected override IEnumerator Show() => Lay("burst");
}

public sealed class WelmarisCherubVisuals() : StyledAbilityVisuals(Element.Holy, move: Move.Beam);

/// <summary>Marks the places that will burn. No ray yet: it would seem to have missed.</summary>
public sealed class AnnihilatorBeamVisuals() : StyledAbilityVisuals(Element.Plasma, "ray", Move.Aim);

/// <summary>A craft crosses the board and drags its ray over all who stand in line.</summary>
public sealed class DarkTalonStrikeVisuals() : StyledAbilityVisuals(Element.Plasma, "ship")
{
    [FromView] public float DarkTalonFlyTime = 1;
    protected override IEnumerator Show() => Flyby(DarkTalonFlyTime);
}

/// <summary>A cry that comes again and again, for everybody at once.</summary>
public sealed class DeathScreamVisuals() : StyledAbilityVisuals(Element.Psychic, "skull", Move.Pulse);
public sealed class BringerOfDespairVisuals() : StyledAbilityVisuals(Element.Psychic, move: Move.Spread);

/// <summary>Nothing but an attack with a step after it.</summary>
public sealed class DevoutPushVisuals() : StyledAbilityVisuals(Element.Holy, "shield");
