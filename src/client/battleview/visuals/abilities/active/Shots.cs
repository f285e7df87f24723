#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What shoots

public sealed class FireAndRepositionVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Shot();
}

public sealed class FragBombVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Splash();
}

/// <summary>It goes off where it lies.</summary>
public sealed class ExplosivePresentsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Wave();
}

public sealed class FrenziedFiringVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "chain";
    protected override IEnumerator Show() => Salvo(0.05f);
}

/// <summary>The light to the victim pulls it closer.</summary>
public sealed class GrapnelLauncherVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "spear";
    protected override IEnumerator Show() => Shot();
}

public sealed class HadesAutocannonsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "skull";
    protected override IEnumerator Show() => Salvo(0.05f);
}

public sealed class HarbingerOfDestructionVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "rock";
    protected override IEnumerator Show() => Splash();
}

public sealed class ShardgaleGrenadeLauncherVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Salvo(0.1f);
}

public sealed class ShardgaleVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "crystal";
    protected override IEnumerator Show() => Bombard();
}

public sealed class BrimflareMissileRackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Salvo(0.1f);
}

public sealed class HellfireShellsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Bombard();
}

public sealed class RenskethVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "bolt";
    protected override IEnumerator Show() => Splash();
}

public sealed class PlasmaCannonVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Splash();
}

public sealed class PlasmaGrenadeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "grenade";
    protected override IEnumerator Show() => Splash();
}

public sealed class PrecisionShot_AttackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Shot();
}

/// <summary>Wave after wave around the victim.</summary>
public sealed class PsychicMaelstromVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "tendril";
    protected override IEnumerator Show() => Pulse(GetInitialTarget());
}

public sealed class QuiravelMissileVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Splash();
}

/// <summary>Runs to the victim, and shoots at all around.</summary>
public sealed class HeroicFusilladeVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.05f;
    protected override bool RunsFirst => true;
    protected override Element? Own => Element.Holy;
    protected override string Thing => "dart";

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return Salvo(Pause);
    }
}

/// <summary>The rockets that were called a turn ago.</summary>
public sealed class BrunhalRocketLauncher_AttackVisuals : DelayedAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Bombard();
}
