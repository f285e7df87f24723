/*
 * Maps ability effects to a picture and an element's colour, starting from a compact text table.
 * FindAll unpacks the table once, when the type is initialised, and matches its name prefixes
 * against the names of the effect enum; after that, Of is only a dictionary lookup. OfArmour and
 * OfRear build looks outside the table, from the state of a unit and a tile. The prefix that a
 * look keeps in Ability lets FindOwner search the units for the one with that ability. Because the
 * matching goes by the names of enum members, renaming one can drop its look without a compile
 * error.
 */
using System.Collections.Frozen;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// What abilities look like that only change the numbers of a blow: a thing in the colour of an element, shown by <see cref="BattleFeel"/> at the moment when
/// they do so. What has no row here (ground, marks, rules that everybody knows) is not shown.
/// </summary>
/// <param name="Thing">Of <see cref="PropArt.Names"/>.</param>
/// <param name="Ability">How the names of the ability and of its effects begin.</param>
internal sealed record BlowLook(Element Element, string Thing, string Ability)
{
    /// <summary>For all effects whose names begin like the ability's.</summary>
    private static readonly (Element Element, string Looks)[] _rows =
    [
        (Element.Steel,
            "GetStuckIn:fist BashorEad:bash BeastRuckla:claw BossAdjutant:adjutant BulwarkArmour:armour CouchedLance:spear CrushingStrike:hammer DaBossIsWatchin:watcher "
            + "Emplacement:gun HawkEye:falcon Kaln_FiringPosition:sandbags KanOpener:saw LionHelm:lionhelm "
            + "MegaShooterMisfire:cannon MightOfHeroes:star Parry:sword Pokka:shell Polearm:spike Ramshackle:shack RapidAssault:boot StandVigil:shield "
            + "SupplyCrate:crate TakeThis:offer TaleOfTheWarriorBred:book UnbreakableDuty:chain"),
        (Element.Fire,
            "AvalancheOfMuscle:muscle BrazierOfHolyFire:lantern CondemnorStake:stake DaGreatHurrok:chieftain FieldsOfFire:field FireAndReposition:boot "
            + "FuelledByFury:fuel HelveriBanner:banner HeroicRage:hero Hurrok:warcry InfernalPacts:book MachineVengeance:gear MoltenForm:molten TheBloodyHanded:fist "
            + "VulnerableToFlameAndBlast:burnt VulnerableToMelee:breach"),
        (Element.Plasma,
            "CrackwispField:wisp HeavyGravCannon:gravcannon IllusionsOfZavrith:mask LegendaryCommander:general ObeisanceGenerators:generator PriorityReclamation:recycle SorvaniteBeacons:lantern "
            + "StructuralAnalyser:target Supercharge:battery ZorvathOfTheBlades:blades ZorvathOfTheStars:stars"),
        (Element.Cold,
            "ExemplarOfTheMesharo:exemplar LordOfTempests:tempest MartialShurrin:sword NightVision:moon PowerOfCold:crystal Spotter:eye"),
        (Element.Toxic,
            "BioBarrage:germs BroodProgenitor:egg CarnOxideGuns:gun CloudOfFlies:bee Doom:doombell ExplosiveMaladies:malady FoulInfusion:vial GuardianOrganism:organism "
            + "HailOfLivingAmmunition:worm HungeringSwarm:bug Hypermorph:butterfly ProphetOfBrammAndPlodd:prophet RevoltingResilient:heart ScreamerInvocation:screamer VinculorBody:chain"),
        (Element.Psychic,
            "Daemon:devil DecoysAndMisdirection:mask DestroyTheWitch:hat EnmityForTheUnworthy:thumb FearOfTheUnseen:ghost FearedInterrogator:interrogation ImpossibleForm:impossible "
            + "MagicResistance:shield MindControl:chain Nightshroud:moon PowerTrip:bolt PsychicDominion:mindcrown PsychicFortress:castle PsychicStalk:hound "
            + "ShadowInTheVoid:eclipse ShroudPsalm:book SynapticInsight:brain Terrifying:horn TerrorsLament:lament ThinVeil:web"),
        (Element.Holy,
            "AllIsDust:twister ShiftingSands:twister BlessingsOfVarnak:sun ConquerorImperative:crown CrusadeOfWrath:axe HolyDuel:sword "
            + "InescapableAccuracy:target InspiringPresence:heart LightOfCaldreth:lantern LordOfTheHost:host MartialInspiration:inspiration PathOfCommand:helmet "
            + "PellenorSplendora:shield RighteousFury:rage RitesOfBattle:book RoyalFanfare:horn SereneUnifier:serene StarPower:star"),
        (Element.Energy,
            "BattleTinkerer:wrench CyclicPulseBlaster:gun DefenderOfTheCommonWeal:weal HuntersBeyondDeath:hunter MasterAnnihilator:annihilation NetworkedTargeting:target"),
        (Element.Blood,
            "BeaconOfRage:beacon BlackRage:ram BloodChalice:chalice DovozHound:hound Duel:sword ExemplarOfHate:sun FeederTendrils:tendril FirstAmongTraitors:mask "
            + "HatefulAssault:assault HeadClaimer:skull KillCommand:skull OverwhelmingWrath:fist RedThirst:drop Skullsmasher:hammer SmellFear:hound SnappingClaw:nipper SummaryExecution:gun "
            + "TrophyTaker:trophy TwistedScience:helix UnstoppableFerocity:ferocity Vastreel:blazon VisionsOfHeresy:eye WarHowl:horn"),
        (Element.Nature,
            "BirdWhisperer:crow CamoCloak:leaf Camouflage:web CordClaw:claw Diminutive:bug FightingRetreat:retreat Mossvek:tree Sturdy:rock "
            + "TheWildHost:wildhost"),
    ];

    /// <summary>
    /// Must stay below _rows: static fields are initialised in textual order, and FindAll reads the
    /// table. An entry without a colon, or a doubled space between entries, would make FindAll
    /// throw here and leave the whole type unusable.
    /// </summary>
    private static readonly FrozenDictionary<EffectType, BlowLook> _byEffect = FindAll().ToFrozenDictionary(found => found.Effect, found => found.Look);

    /// <summary>
    /// Null for an effect that no prefix matches, which callers must take as nothing to show.
    /// </summary>
    public static BlowLook? Of(EffectType effect) => _byEffect.GetValueOrDefault(effect);

    /// <summary>Abilities that harden somebody's armour for good.</summary>
    public static BlowLook? OfArmour(AUnitView unit) =>
        unit.GetAbility(TriggeredAbilityType.AblativePlating) != null ? new(Element.Steel, "plating", nameof(TriggeredAbilityType.AblativePlating)) : null;

    /// <summary>Somebody who is weak from behind, when the blow comes from there.</summary>
    public static BlowLook? OfRear(AUnitView unit, TileView? from) =>
        from?.HasEffect(EffectType.WeakerRearArmourTile) == true && unit.GetAbility(TriggeredAbilityType.WeakerRearArmour) != null
            ? new(Element.Steel, "rear", nameof(TriggeredAbilityType.WeakerRearArmour)) : null;

    /// <summary>Whose ability it is: somebody's own, or that of the nearest one who shares it with him.</summary>
    public AUnitView FindOwner(IKalnGameViews views, AUnitView unit)
    {
        if (Has(unit)) return unit;
        // Starts with the unit itself, so the result is never null: if no living unit has the
        // ability, the look belongs to the unit that was passed in.
        var (owner, nearest) = (unit, float.MaxValue);
        foreach (var other in views.GetAllUnitViews())
        {
            // The disposed check comes first so that the later ones only touch live views. The
            // dead are skipped here, whereas the unit itself was accepted above without that
            // check.
            if (other.IsNullOrDisposed() || other.IsDead() || !Has(other)) continue;
            // Squared distances order the units just as real ones would, without a square root.
            var far = Vector3.DistanceSquared(other.Position, unit.Position);
            // Strictly less, so of two equally near owners the first one listed wins.
            if (far < nearest) (owner, nearest) = (other, far);
        }
        return owner;

        // Compares the name of the triggered ability, and that of the active one only if there is
        // no triggered ability. It is the same prefix test as in FindAll, so one row covers both
        // the ability and its effects.
        bool Has(AUnitView it) => it.Abilities.Exists(known => (known.TriggeredAbility?.Type.ToString() ?? known.ActiveAbility?.Type.ToString() ?? "").StartsWith(Ability, StringComparison.Ordinal));
    }

    /// <summary>
    /// Splits each row into entries and each entry at its colon: "Duel:sword" in the Blood row
    /// becomes the name "Duel" with a look of Blood, "sword" and "Duel". Yields at most one look
    /// for each effect, and a row that matches no effect is passed over silently.
    /// </summary>
    private static IEnumerable<(EffectType Effect, BlowLook Look)> FindAll()
    {
        // The longest name counts: some begin like others.
        var rows = _rows.SelectMany(row => row.Looks.Split(' ').Select(look => look.Split(':')).Select(look => (Name: look[0], Look: new BlowLook(row.Element, look[1], look[0]))))
            .OrderByDescending(row => row.Name.Length).ToArray();
        foreach (var effect in Enum.GetValues<EffectType>())
        {
            var name = effect.ToString();
            // The rows are sorted by falling length, so the first match is the longest prefix.
            // Without a match, Find returns a default tuple whose Look is null, and the effect is
            // left out.
            if (Array.Find(rows, row => name.StartsWith(row.Name, StringComparison.Ordinal)).Look is { } look) yield return (effect, look);
        }
    }
}
