using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace Art;

/// <summary>How an ability without moves of its own strikes: from the hand or weapon, by a beam, from above, or by a wave around the caster.</summary>
public enum Way { Plain, Beam, Rain, Wave }

/// <summary>The icon on a button.</summary>
/// <param name="Mark">"more", "less", or "" for no mark.</param>
/// <param name="Frame">The rarity whose colour the frame has, in small letters; "" for no frame.</param>
public sealed record Badge(string Sign, Element Color, string Mark = "", string Frame = "");

/// <summary>What an ability, an effect or a trait looks like.</summary>
public sealed record Look
{
    public Badge? Icon { get; init; }

    /// <summary>Null for the colours of the unit that uses it.</summary>
    public Element? Element { get; init; }

    /// <summary>The object that it strikes with, one of <see cref="PropArt.Names"/>; "" for bare light.</summary>
    public string Thing { get; init; } = "";

    /// <summary>The objects of the further strikes, for strikes that have their own.</summary>
    public IReadOnlyList<string> Next { get; init; } = [];

    /// <summary>The object that is shown as a sign while a unit prepares the ability; null for <see cref="Thing"/>.</summary>
    public string? Sign { get; init; }

    public Way Way { get; init; }

    /// <summary>One of <see cref="SoundArt.Families"/>; null for the sound of the element.</summary>
    public string? Sound { get; init; }

    /// <summary>The object that is seen when the effect changes the damage of a hit.</summary>
    public (string Thing, Element Element)? Blow { get; init; }

    /// <summary>The object that is seen on the unit that gets the effect.</summary>
    public (string Thing, Element Element)? Seen { get; init; }

    /// <summary>The ability that an effect comes from.</summary>
    public string Owner { get; init; } = "";

    public State? State { get; init; }
    public bool IsThreat { get; init; }
}

/// <summary>What is particular about a unit's figure.</summary>
/// <param name="IsEnemy">Whether the unit is a common enemy, unless its content says otherwise.</param>
public sealed record Figure(bool IsEnemy = false)
{
    public Plan? Plan { get; init; }
    public Weapon? Weapon { get; init; }
    public Trade? Trade { get; init; }
    public Oddity Oddity { get; init; }
    public Stature Stature { get; init; }
    public string Thing { get; init; } = "";

    /// <summary>The object of its usual attack, if it strikes without a weapon.</summary>
    public (string Thing, Element Element)? Strikes { get; init; }
    public float? Size { get; init; }
    public bool HasShield { get; init; }
    public bool IsBoss { get; init; }
    public bool IsGhost { get; init; }
    public int Crest { get; init; }

    /// <summary>Whether it has much armour for its health.</summary>
    public bool IsHeavy { get; init; }
    public (Color Main, Color Trim)? Colours { get; init; }
}

/// <summary>The looks that the content gives to abilities, effects, traits and units, by their names.</summary>
public sealed class Looks
{
    private const int HeavyPermille = 52;

    private static readonly Look _plain = new();
    private static readonly Figure _usual = new();
    private static readonly EffectLookDto _ofAbility = new();
    private static volatile Looks? _current;

    private readonly Dictionary<string, Look> _looks = [];
    private readonly Dictionary<EffectType, Look> _effects = [], _deeds = [];
    private readonly Dictionary<string, Figure> _figures = [];
    private readonly Action<string, string>? _report;

    private Looks(UnitsConfigDto units, Action<string, string>? report = null)
    {
        _report = report;
        foreach (var (id, ability) in units.abilities)
        {
            if (ability.look is { } look) _looks[id] = Read(look, $"abilities.{id}.look") with { Owner = id };
        }
        foreach (var effect in Enum.GetValues<EffectType>())
        {
            var name = effect.ToString();
            var own = units.effects?.GetValueOrDefault(name);
            var ability = units.abilities.GetValueOrDefault(own?.of ?? name);
            if (own == null && ability?.look == null) continue;
            own ??= _ofAbility;
            if (own.of != null && ability?.look == null) report?.Invoke($"effects.{name}.of", $"there is no ability '{own.of}' with a look");
            var look = _effects[effect] = Read(own, $"effects.{name}", ability?.look) with
            {
                Owner = ability == null ? "" : own.of ?? name, IsThreat = own.threat, State = Parse<State>(own.state, $"effects.{name}.state"),
                Seen = ReadThing(own.seen, $"effects.{name}.seen"),
            };
            if (ReadThing(own.strikes, $"effects.{name}.strikes") is var (thing, element)) _deeds[effect] = look with { Thing = thing, Element = element };
            _looks.TryAdd(name, look);
        }
        foreach (var (trait, look) in units.traits ?? []) _looks.TryAdd(trait, Read(look, $"traits.{trait}"));
        foreach (var (id, unit) in units.lineup) AddFigure("lineup", id, unit, unit.stats, false);
        foreach (var (id, unit) in units.npc) AddFigure("npc", id, unit, unit.stats.FirstOrDefault(), true);
        foreach (var (id, unit) in units.summons) AddFigure("summons", id, unit, null, false);
    }

    private static Looks Current => _current ??= new(GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!).Config.units);

    /// <summary>Uses the looks of these rules from now on. Older rules that do not have all of the looks are ignored.</summary>
    public static void Know(UnitsConfigDto units)
    {
        if (units.effects != null && units.lineup.Values.Any(unit => unit.look?.crest != null)) _current = new(units);
    }

    /// <summary>Reports the places of missing and wrong looks. The places start at the units' part of the rules.</summary>
    public static void Check(UnitsConfigDto units, Action<string, string> report)
    {
        Looks looks = new(units, report);
        // Variants of an ability have its look.
        foreach (var id in units.abilities.Keys.Where(id => looks._looks.GetValueOrDefault(id.Split(':')[0])?.Icon == null)) report($"abilities.{id}", "it has no look");
        foreach (var effect in Enum.GetValues<EffectType>().Distinct().Where(effect => Registrations.All.Build(effect) != null && looks._effects.GetValueOrDefault(effect)?.Icon == null))
            report("effects", $"'{effect}' has no look");
        foreach (var trait in Enum.GetValues<UnitTrait>().Distinct().Where(trait => trait is not (UnitTrait.UNKNOWN or UnitTrait.STRIPPED) && !looks._looks.ContainsKey(trait.ToString())))
            report("traits", $"'{trait}' has no look");
        foreach (var name in units.effects?.Keys.Where(name => !Enum.IsDefined(typeof(EffectType), name)) ?? []) report($"effects.{name}", "there is no such effect");
        foreach (var name in units.traits?.Keys.Where(name => !Enum.IsDefined(typeof(UnitTrait), name)) ?? []) report($"traits.{name}", "there is no such trait");
    }

    /// <param name="name">The name of an ability, an effect or a trait.</param>
    public static Look Of(string name) => Current._looks.GetValueOrDefault(name, _plain);

    public static bool TryFind(string name, [NotNullWhen(true)] out Look? look) => Current._looks.TryGetValue(name, out look);

    /// <summary>Returns the look of an effect when it does something to other units.</summary>
    public static Look OfDeeds(EffectType effect) => Current._deeds.TryGetValue(effect, out var look) ? look : Of(effect.ToString());

    /// <summary>Returns the look of an effect on the unit that has it.</summary>
    public static Look Of(EffectType effect) => Current._effects.GetValueOrDefault(effect, _plain);

    /// <param name="id">The id of a unit without its level.</param>
    public static Figure OfUnit(string id) => Current._figures.GetValueOrDefault(id, _usual);

    /// <param name="other">The look of the ability that an effect comes from. It gives all that the effect's own look leaves out, except for colours; its own mistakes are reported elsewhere.</param>
    private Look Read(LookDto own, string place, LookDto? other = null)
    {
        var element = Parse<Element>(own.element, Place(own.element, "element"));
        // Effects show the sign of their ability rather than the object that it strikes with.
        var known = other?.sign ?? other?.thing;
        var thing = Known(own.thing ?? known, PropArt.Has, Place(own.thing, "thing")) ?? "";
        return new()
        {
            Element = element, Thing = thing, Next = [.. (own.next?.Split(", ") ?? []).Select(next => Known(next, PropArt.Has, $"{place}.next") ?? "")], Icon = ReadIcon(own.icon ?? other?.icon, element, Place(own.icon, "icon")),
            Sign = Known(own.sign ?? other?.sign, PropArt.Has, Place(own.sign, "sign")) ?? (thing is "" or "banner" or "skull" ? null : thing),
            Way = Parse<Way>(own.way ?? other?.way, Place(own.way, "way")) ?? Way.Plain, Sound = Known(own.sound ?? other?.sound, SoundArt.Families.Contains, Place(own.sound, "sound")),
            Blow = ReadBlow(own.blow ?? other?.blow, (own.blow == null ? null : own.thing) ?? known ?? "", Place(own.blow, "blow")),
        };

        string? Place(string? word, string field) => word == null ? null : $"{place}.{field}";
    }

    private Badge? ReadIcon(string? words, Element? element, string? place)
    {
        if (words?.Split(' ') is not [var sign, .. var more]) return null;
        var (color, mark, frame) = (element ?? IconArt.ColorOf(sign), "", "");
        foreach (var word in more)
        {
            if (word is "more" or "less") mark = word;
            else if (IconArt.Frames.Contains(word)) frame = word;
            else color = Parse<Element>(word, place) ?? color;
        }
        // Signs belong to a world, so they are only checked when mistakes are reported. If a sign is missing, its name is shown in the game.
        if (_report != null) Known(sign, Theme.HasIcon, place);
        return new(sign, color ?? Element.Steel, mark, frame);
    }

    /// <param name="words">The object and its colour, or only the colour for bare light.</param>
    private (string, Element)? ReadThing(string? words, string place)
    {
        if (words == null) return null;
        var end = words.LastIndexOf(' ');
        return Parse<Element>(words[(end + 1)..], place) is { } element ? (end < 0 ? "" : Known(words[..end], PropArt.Has, place) ?? "", element) : null;
    }

    private (string, Element)? ReadBlow(string? words, string thing, string? place)
    {
        if (words == null) return null;
        var end = words.LastIndexOf(' ');
        if (end > 0) thing = words[..end];
        else if (thing == "" && place != null) _report?.Invoke(place, $"'{words}' names no thing, and the ability has none");
        return Parse<Element>(words[(end + 1)..], place) is { } element && Known(thing, PropArt.Has, end > 0 ? place : null) != null ? (thing, element) : null;
    }

    private void AddFigure(string kind, string id, BaseUnitConfigDto unit, UnitStatConfigDto? stats, bool isEnemy)
    {
        var place = $"{kind}.{id}.look";
        var own = unit.look ?? new();
        if (own.crest == null && (unit.visualId ?? id) == id) _report?.Invoke($"{kind}.{id}", $"it has no crest between 0 and {UnitLook.Crests - 1}");
        _figures[id] = new(isEnemy)
        {
            Plan = Parse<Plan>(own.plan, $"{place}.plan"), Weapon = Parse<Weapon>(own.weapon, $"{place}.weapon"), Trade = Parse<Trade>(own.trade, $"{place}.trade"),
            Oddity = Parse<Oddity>(own.oddity, $"{place}.oddity") ?? Oddity.None, Stature = Parse<Stature>(own.stature, $"{place}.stature") ?? Stature.None, Thing = Known(own.figure, PropArt.Has, $"{place}.figure") ?? "", Strikes = ReadThing(own.strikes, $"{place}.strikes"), Size = own.size, HasShield = own.shield,
            IsBoss = own.boss, IsGhost = own.ghost, Crest = own.crest ?? 0, IsHeavy = stats != null && stats.FixedArmor * 1000 >= stats.Health * HeavyPermille, Colours = ReadColours(own.colours, $"{place}.colours"),
        };
    }

    private (Color, Color)? ReadColours(string? words, string place)
    {
        if (words == null) return null;
        if (words.Split(' ') is [var main, var trim] && TryRead(main, out var first) && TryRead(trim, out var second)) return (Color.Rgb(first), Color.Rgb(second));
        _report?.Invoke(place, $"'{words}' are not two colours such as 'E0382C 8A1C1C'");
        return null;

        static bool TryRead(string text, out int color) => int.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out color);
    }

    /// <summary>Null for words that this version does not know, as newer rules may have: such units and abilities look plain.</summary>
    private T? Parse<T>(string? word, string? place) where T : struct, Enum
    {
        if (word == null) return null;
        if (Enum.TryParse<T>(word, out var known) && Enum.IsDefined(known)) return known;
        if (place != null) _report?.Invoke(place, $"there is no {typeof(T).Name} '{word}'");
        return null;
    }

    private string? Known(string? word, Func<string, bool> isKnown, string? place)
    {
        if (word is null or "" || isKnown(word)) return word;
        if (place != null) _report?.Invoke(place, $"there is no '{word}'");
        return null;
    }
}
