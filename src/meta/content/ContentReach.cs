/*
 * Walks outward from what the content puts into play and reports the units, abilities, traits and
 * effects that the walk did not reach. The constructor runs it, starting from places such as
 * released heroes, battle configuration, live events and tiles. From there the Add methods call
 * one another, from unit to trait to ability to summoned unit. The four sets they share record
 * what was reached and also stop the walk at things already seen. The lists of unused abilities,
 * traits and effects are computed only after the walk.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Finds units and effects that the rules know and that no battle of the content uses.</summary>
public sealed class ContentReach
{
    /// <summary>The parts of the configuration that describe battles. Others only mention units.</summary>
    private static readonly string[] _withBattles = [nameof(GameConfigDto.battles), nameof(GameConfigDto.liveEvents), nameof(GameConfigDto.items), nameof(GameConfigDto.guilds)];

    private readonly WrittenContent _content;
    /// <summary>
    /// Serves as the filter for the walk: AddUnit ignores an id that is not a key here, so callers
    /// may pass it any piece of text.
    /// </summary>
    private readonly Dictionary<string, BaseUnitConfigDto> _all;
    /// <summary>
    /// Abilities whose constants come from code and the global values; AddSummons searches them
    /// besides the configured ones.
    /// </summary>
    private readonly OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> _builtIn;
    private readonly HashSet<string> _units = [];
    private readonly HashSet<ActiveAbilityType> _actives = [];
    private readonly HashSet<TriggeredAbilityType> _passives = [];
    private readonly HashSet<UnitTrait> _traits = [];

    /// <summary>Enemies, power-ups and summoned units that appear in no battle.</summary>
    public List<string> UnusedUnits => [.. _all.Keys.Where(id => !_units.Contains(id) && !_content.Files.LeftOut.ContainsKey(id))];

    public List<ActiveAbilityType> UnusedActives { get; }
    public List<TriggeredAbilityType> UnusedPassives { get; }
    public List<UnitTrait> UnusedTraits { get; }

    /// <summary>Effects of abilities and traits that nothing in the content causes.</summary>
    public List<EffectType> UnusedEffects { get; }

    public ContentReach(WrittenContent content)
    {
        (_content, _builtIn) = (content, BuiltInAbilities.CreatePassive(content.Config.globalValues));
        var units = content.Config.units;
        // Must be filled before the first AddUnit. An id that occurs in two of the three tables
        // makes this throw.
        _all = new([.. Named(units.lineup), .. Named(units.npc), .. Named(units.summons)]);
        // A hero without a release status counts as used only if something else in the walk names
        // it.
        foreach (var id in units.lineup.Where(hero => hero.Value.releaseStatus != null).Select(hero => hero.Key)) AddUnit(id);
        // Takes in all string values at any depth, whatever their property, so a new field that
        // names a unit needs no change here. A missing section adds nothing.
        foreach (var place in _withBattles.Select(name => content.Files.Game[name]).Append(content.Files.Server).Append(content.Files.Global[nameof(GlobalConfigDto.guildBoss)]?["guildBossSeasonDataConfigsGDTO"]))
            foreach (var text in (place as JContainer)?.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String) ?? []) AddNamed((string)text!);
        // The scan above sees only the ids of boards in live events, not the power-ups that those
        // boards hold.
        foreach (var powerUp in GetPowerUpsOfLiveMatches()) AddUnit(powerUp);
        foreach (var ability in content.Tiles.SelectMany(tile => tile.TriggeredAbilities)) AddPassive(ability);
        foreach (var trait in Enum.GetValues<DamageTrait>()) foreach (var ability in StaticBattleRules.DamageTrait.GetDamageTraitAbilities()) AddPassive(ability);

        // Distinct is needed because GetValues repeats a value that has two names in the enum.
        // Types for which no ability can be built are not reported.
        UnusedActives = [.. Enum.GetValues<ActiveAbilityType>().Distinct().Where(type => !_actives.Contains(type) && !IsLeftOut(type) && StaticBattleRules.ActiveAbility.IsActiveAbility(type)
            && StaticBattleRules.ActiveAbility.IsWhitelisted(type) && Registrations.All.Build(type) is not null and not NoneAbility)];
        // Environment, power-up and trait abilities are not reported even if the walk missed them,
        // so effects that stem only from them stay out of UnusedEffects too.
        UnusedPassives = [.. Enum.GetValues<TriggeredAbilityType>().Distinct().Where(type => !_passives.Contains(type) && !IsLeftOut(type) && StaticBattleRules.TriggeredAbility.IsWhitelisted(type)
            && !StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) && !StaticBattleRules.TriggeredAbility.IsPowerUp(type) && !StaticBattleRules.Trait.IsTriggeredAbilityFromTrait(type)
            && Registrations.All.Build(type) is not null)];
        UnusedTraits = [.. Enum.GetValues<UnitTrait>().Distinct().Where(trait => !_traits.Contains(trait) && trait != UnitTrait.UNKNOWN && !IsLeftOut(trait))];
        // Reads the three lists above, so it must come after them. An effect with no source
        // ability or trait is not reported, since nothing shows that it is unused.
        UnusedEffects = [.. Enum.GetValues<EffectType>().Distinct().Where(type => !IsLeftOut(type) && Registrations.All.Build(type) is { } effect
            && (effect.SourceAbility?.ActiveAbility is { } active && UnusedActives.Contains(active) || effect.SourceAbility?.TriggeredAbility is { } passive && UnusedPassives.Contains(passive)
                || effect.SourceTrait is { } trait && UnusedTraits.Contains(trait)))];

        static IEnumerable<KeyValuePair<string, BaseUnitConfigDto>> Named<T>(Dictionary<string, T> units) where T : BaseUnitConfigDto => units.Select(unit => KeyValuePair.Create(unit.Key, (BaseUnitConfigDto)unit.Value));
    }

    /// <summary>A board lists power-ups for each set of rules. Only the sets that some event plays on that board count.</summary>
    private IEnumerable<string> GetPowerUpsOfLiveMatches() =>
        from liveEvent in (_content.Files.Game[nameof(GameConfigDto.liveEvents)] as JContainer)?.Descendants().OfType<JObject>() ?? []
        where liveEvent["ruleset"] != null
        from id in liveEvent.SelectTokens("boards[*].BoardId")
        from tiles in _content.Boards.Find(board => board.Id == (string?)id)?.SpawnPointSets.SelectMany(set => set.GameModeTiles) ?? []
        where tiles.GameMode.ToString() == (string?)liveEvent["ruleset"]
        from powerUp in tiles.PowerUpUnits ?? []
        select powerUp.UnitId;

    /// <summary>Adds the units and abilities that a text names, such as "skorrNpc1TutWarrior:4".</summary>
    private void AddNamed(string text)
    {
        // "skorrNpc1TutWarrior:4" gives "skorrNpc1TutWarrior" and "4". Dropping empty entries also
        // guarantees that name[0] exists below.
        foreach (var name in text.Split([',', ' ', ':'], StringSplitOptions.RemoveEmptyEntries))
        {
            AddUnit(UnitNamingConventions.GetUnitIdWithoutLevel(name));
            // Enum.TryParse accepts numbers, so without the test for a capital the level "4" would
            // mark whichever ability has the value 4 as used.
            if (char.IsUpper(name[0])) AddAbility(name);
        }
    }

    private void AddUnit(string id)
    {
        // The lookup comes first so that _units holds known ids only. Stopping at a repeated id
        // ends cycles, such as a unit whose ability summons the same unit.
        if (!_all.TryGetValue(id, out var unit) || !_units.Add(id)) return;
        // A unit also has the traits of its faction. The lookup would throw on a null key, hence
        // the fallback for units without a faction.
        foreach (var trait in (unit.traits ?? []).Concat(_content.Config.units.factions.GetValueOrDefault(unit.FactionId ?? "")?.traits ?? [])) AddTrait(trait);
        foreach (var ability in (unit.activeAbilities ?? []).Concat(unit.passiveAbilities ?? [])) AddAbility(ability);
    }

    private void AddTrait(UnitTrait trait)
    {
        if (!_traits.Add(trait)) return;
        if (StaticBattleRules.Trait.GetActiveAbility(trait) is { } active) AddActive(active);
        // The ambushing unit is named in the global values, which the constructor does not scan,
        // so it is reached only through this trait.
        if (trait == UnitTrait.Ambush && _content.Files.Game["globalValues"]?["traitVariables"]?["ambushUnitToSpawn"] is { } ambusher) AddNamed((string)ambusher!);
    }

    private void AddAbility(string name)
    {
        // The two parses are independent: a name found in both enums marks both abilities, and a
        // name found in neither is ignored.
        if (Enum.TryParse(name, out ActiveAbilityType active)) AddActive(active);
        if (Enum.TryParse(name, out TriggeredAbilityType passive)) AddPassive(passive);
    }

    private void AddActive(ActiveAbilityType type)
    {
        // Active and passive abilities can lead back to each other; this test and the one in
        // AddPassive keep that recursion finite.
        if (!_actives.Add(type)) return;
        AddSummons(type.ToString());
        foreach (var derived in StaticBattleRules.ActiveAbility.GetDerivedTriggeredAbilities(type) ?? []) AddPassive(derived);
        if (StaticBattleRules.ActiveAbility.GetPassiveHelperAbility(type) is { } helper) AddPassive(helper);
    }

    private void AddPassive(TriggeredAbilityType type)
    {
        if (!_passives.Add(type)) return;
        AddSummons(type.ToString());
        if (StaticBattleRules.TriggeredAbility.GetActiveThatShouldBeIncludedInConfig(type) is { } included) AddActive(included);
        if (StaticBattleRules.TriggeredAbility.GetCustomNormalAttack(type) is { } attack) AddActive(attack);
        foreach (var derived in StaticBattleRules.TriggeredAbility.GetDerivedEnvironmentAbilities(type) ?? []) AddPassive(derived);
    }

    /// <summary>
    /// Finds summoned units without knowing which setting holds them, by trying each
    /// comma-separated value of the ability as a unit id. A value such as "25" matches no unit and
    /// drops out.
    /// </summary>
    private void AddSummons(string ability)
    {
        // Keys may carry a suffix after ":", so all entries of an ability count, whatever their
        // suffix.
        var values = _content.Config.units.abilities.Where(it => it.Key.Split(':')[0] == ability).Select(it => it.Value).ToList();
        foreach (var value in values.SelectMany(it => it.constants?.Values ?? Enumerable.Empty<string>()).Concat(values.SelectMany(it => it.variables?.Values.SelectMany(levels => levels) ?? []))
            .Concat(_builtIn.Where(known => known.Key.AbilityType.ToString() == ability).SelectMany(known => known.Value.Constants.Values)))
            foreach (var unit in value.Split(',')) AddUnit(UnitNamingConventions.GetUnitIdWithoutLevel(unit));
    }

    /// <summary>
    /// LeftOut is keyed by plain name, so one entry excuses a unit, ability, trait or effect of
    /// that name alike.
    /// </summary>
    private bool IsLeftOut(Enum type) => type.ToString() is var name && (name is "None" || name.StartsWith("Test", StringComparison.Ordinal) || _content.Files.LeftOut.ContainsKey(name));
}
