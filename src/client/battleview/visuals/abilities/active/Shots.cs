/*
 * Gives each of these shooting abilities its look and its motion on the board. A class hands its
 * base an element and the name of the thing that flies or strikes, in the constructor and not
 * through a Shows attribute. The motion comes in one of two ways: either a Move goes to the base
 * as well, or the class overrides Show and returns a coroutine made by an inherited helper such as
 * Salvo or Wave. A new class needs one of the two.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What shoots

public sealed class FireAndRepositionVisuals() : StyledAbilityVisuals(Element.Steel, "dart", Move.Shot);
public sealed class FragBombVisuals() : StyledAbilityVisuals(Element.Steel, "grenade", Move.Splash);

/// <summary>It goes off where it lies.</summary>
public sealed class ExplosivePresentsVisuals() : StyledAbilityVisuals(Element.Fire, "grenade")
{
    protected override IEnumerator Show() => Wave();
}

public sealed class FrenziedFiringVisuals() : StyledAbilityVisuals(Element.Steel, "chain")
{
    /// <summary>
    /// The number is the delay between projectiles: at 0.05 the fifth shot starts about 0.2 after
    /// the first.
    /// </summary>
    protected override IEnumerator Show() => Salvo(0.05f);
}

/// <summary>The light to the victim pulls it closer.</summary>
public sealed class GrapnelLauncherVisuals() : StyledAbilityVisuals(Element.Steel, "hook", Move.Shot);

public sealed class HadesAutocannonsVisuals() : StyledAbilityVisuals(Element.Fire, "skull")
{
    protected override IEnumerator Show() => Salvo(0.05f);
}

public sealed class HarbingerOfDestructionVisuals() : StyledAbilityVisuals(Element.Fire, "rock", Move.Splash);

public sealed class ShardgaleGrenadeLauncherVisuals() : StyledAbilityVisuals(Element.Cold, "grenade")
{
    /// <summary>
    /// Twice the delay of the 0.05 salvos, so the grenades leave at half their rate.
    /// </summary>
    protected override IEnumerator Show() => Salvo(0.1f);
}

public sealed class ShardgaleVisuals() : StyledAbilityVisuals(Element.Cold, "crystal", Move.Bombard);

public sealed class BrimflareMissileRackVisuals() : StyledAbilityVisuals(Element.Psychic, "rocket")
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

public sealed class HellfireShellsVisuals() : StyledAbilityVisuals(Element.Fire, "shell", Move.Bombard);
public sealed class RenskethVisuals() : StyledAbilityVisuals(Element.Plasma, "bolt", Move.Splash);
public sealed class PlasmaCannonVisuals() : StyledAbilityVisuals(Element.Plasma, "shell", Move.Splash);
public sealed class PlasmaGrenadeVisuals() : StyledAbilityVisuals(Element.Plasma, "grenade", Move.Splash);
public sealed class PrecisionShot_AttackVisuals() : StyledAbilityVisuals(Element.Cold, "dart", Move.Shot);

/// <summary>Wave after wave around the victim.</summary>
public sealed class PsychicMaelstromVisuals() : StyledAbilityVisuals(Element.Psychic, "tendril")
{
    /// <summary>
    /// The waves centre on the initial target, not on the caster.
    /// </summary>
    protected override IEnumerator Show() => Pulse(GetInitialTarget());
}

public sealed class QuiravelMissileVisuals() : StyledAbilityVisuals(Element.Nature, "rocket", Move.Splash);

/// <summary>Runs to the victim, and shoots at all around.</summary>
public sealed class HeroicFusilladeVisuals() : StyledAbilityVisuals(Element.Holy, "dart")
{
    private const float Pause = 0.05f;
    /// <summary>
    /// Goes together with the Run() in Show, so change them as a pair.
    /// </summary>
    protected override bool RunsFirst => true;

    /// <summary>
    /// An iterator, since it has two steps: Salvo is not even called until the run has ended, so
    /// the shots belong to the place he reached. Swapping the two would have him shoot before he
    /// moves.
    /// </summary>
    protected override IEnumerator Show()
    {
        yield return Run();
        yield return Salvo(Pause);
    }
}

/// <summary>The rockets that were called a turn ago.</summary>
public sealed class BrunhalRocketLauncher_AttackVisuals() : DelayedAbilityVisuals(Element.Blood, "rocket", Move.Bombard);
