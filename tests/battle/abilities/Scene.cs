using System.Globalization;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// A use of an active ability, written in one line, and what it did in another:
/// <code>
/// Scene.Use(ActiveAbilityType.ThunderousAssault, "minDmg 5, maxDmg 5, nrOfHits 2", "A 4/5, B 5/5 Chaos", "A") == "u @4/5, A -10 @4/6 Stunned:2"
/// </code>
/// The caster is "u" at 4/4 unless the board places it elsewhere or makes it a machine ("u machine"). Units with capital letters are its
/// enemies. A unit may have traits, a faction, an affinity, abilities, a bow and numbers ("A 4/5 Hero Bow Armor=3"), and stand on several
/// tiles ("A 4/5+4/6"). An effect may be on a tile or a unit ("Fire 4/5, Pinned A"), also from somebody ("Marked u A"), and a tile may be a
/// hole, water or a hill ("Hole 4/5, Hill 4/6").
/// The result tells health, other stats ("Armor-2"), places, new effects with their turns ("Stunned:2", "3 Ice:4" on three tiles), and new
/// units with their health ("+Rat 4/3 10").
/// </summary>
public sealed class Scene
{
    /// <summary>Of a unit that has whatever "u" is given.</summary>
    private const string AsWell = "Too";

    /// <summary>What abilities bring, if "unitId" or the like names them.</summary>
    private static readonly string[] _kinds = ["Rat", "Ant"];

    /// <summary>Traits that abilities ask for, and that do little by themselves.</summary>
    private static readonly UnitTrait[] _motley =
    [
        UnitTrait.Chaos, UnitTrait.Thessik, UnitTrait.Dominion, UnitTrait.Daemon, UnitTrait.Synapse, UnitTrait.Drunk, UnitTrait.Hulking, UnitTrait.HeavyWeapon, UnitTrait.Ranged,
    ];

    private static readonly StatType[] _stats = [StatType.Armor, StatType.FixedArmor, StatType.Attack, StatType.Movement];
    private static readonly StatType[] _allStats =
    [
        .. _stats, StatType.Range, StatType.BlockChance, StatType.BlockDamage, StatType.CriticalChance, StatType.CriticalDamage, StatType.EvasionChance,
        StatType.ExtraHits, StatType.ExtraPierceMelee, StatType.ExtraPierceRanged, StatType.ExtraHitsMelee, StatType.ExtraRange, StatType.ExtraMaxDamage,
    ];

    private readonly Dictionary<string, Piece> _units = [];
    private readonly List<(EffectType Type, string Tile, string? Source)> _tileEffects = [];
    private string? _machineId;
    private readonly Dictionary<EntityId, (int Health, string Place, int Shield, int[] Stats)> _before = [];
    private readonly HashSet<EntityId> _alive = [];
    private readonly Dictionary<EntityId, int> _oldEffects = [];
    private readonly Dictionary<IEntity, List<EffectComponent>> _oldEffectsOf = [];
    private readonly ActiveAbilityType _ability;

    /// <summary>Without an ability, unless <paramref name="configureUser"/> gives "u" one.</summary>
    public Scene(string board, Action<UnitConfiguration> configureUser, IPseudoRNG? random = null)
    {
        Battle = new(random);
        Arrange(board, configureUser);
    }

    /// <param name="numbers">As <see cref="AbilityBench.Numbers"/> takes them.</param>
    /// <param name="others">More abilities of the caster.</param>
    public Scene(ActiveAbilityType ability, string numbers, string board, int level = 1, params TriggeredAbilityType[] others)
    {
        _ability = ability;
        Battle = new();
        Battle.Configuration.Abilities.Add(ability, AbilityBench.Numbers(numbers));
        foreach (var type in others) Battle.Configuration.Abilities.Add(type, AbilityBench.Numbers(numbers));
        Arrange(board, unit =>
        {
            unit.ActiveAbilities.Add(ability);
            unit.PassiveAbilities.AddRange(others);
            unit.ActiveAbilityLevel = unit.PassiveAbilityLevel = new(level);
        });
    }

    private void Arrange(string board, Action<UnitConfiguration> configureUser)
    {
        foreach (var profile in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles[profile] = new(profile, 20, null);
        foreach (var kind in _kinds) Battle.Define(kind);
        foreach (var kind in (string[])["Hole", "Water"]) Battle.Configuration.Tiles.Add(new(kind, [], WalkableType.Hole, []));
        Battle.Add(Battle.You, 8, 0); // has not acted, so that the turn goes on
        if (!board.StartsWith("u ", StringComparison.Ordinal)) board = "u 4/4, " + board;
        foreach (var entry in board.Split(", "))
        {
            var words = entry.Split(' ');
            if (Enum.TryParse(words[0], out EffectType effect))
            {
                _tileEffects.Add((effect, words[1], words.ElementAtOrDefault(2)));
                continue;
            }
            if (words[1] == "machine")
            {
                Battle.Define(_machineId = "Machine", Configure);
                continue;
            }
            var feet = words[1].Split('+').Select(place => new Position(Number(place.Split('/')[0]), Number(place.Split('/')[1]))).ToArray();
            if (words[0] is "Hole" or "Water" or "Hill")
            {
                var tile = Battle.Configuration.Board.Tiles[feet[0].Column].Tile[feet[0].Row];
                if (words[0] == "Hill") tile.Elevation = 1;
                else tile.TileId = words[0];
                continue;
            }
            _units.Add(words[0], Battle.Add(char.IsUpper(words[0][0]) ? Battle.Foe : Battle.You, feet[0].Column, feet[0].Row, Configure, feet[1..]));

            void Configure(UnitConfiguration unit)
            {
                foreach (var word in words[2..]) Describe(unit, word);
                if (words[0] == "u" || words.Contains(AsWell)) configureUser(unit);
            }
        }
    }

    public Battle Battle { get; }

    /// <summary>Also tells all other stats, the level of effects ("Fire*2:4") and that they are over ("Fire:0").</summary>
    public bool TellsAll { get; init; }

    public Piece this[string unit] => _units[unit];

    public IEntity Caster => _machineId == null ? this["u"].Entity : Battle.State.Get(Battle.Player(Battle.You).GetComponent<PlayerComponent>().MachineId)!;

    public static string Use(ActiveAbilityType ability, string numbers, string board, string target, int level = 1) =>
        new Scene(ability, numbers, board, level).Use(target);

    /// <param name="target">A unit, or a tile as "4/5".</param>
    public string Use(string target)
    {
        Start();
        return Tell(() => Battle.Apply(new ActiveAbilityMessage(Caster.Id, At(target).Id, _ability, skipFlags: false)));
    }

    public Scene Start()
    {
        if (!Battle.State.IsNotStarted()) return this;
        Battle.Start();
        if (_machineId != null) Battle.Apply(new AddMachineMessage(_machineId, Battle.You));
        foreach (var (effect, tile, source) in _tileEffects)
            if (source == null) Battle.AddEffect(At(tile), effect, turns: 9);
            else Battle.Run(
                Battle.DSL.AddEffect(
                    effect, Battle.DSL.Direct(new AbilityStateReference(1)), Battle.DSL.Get(this[source].Entity), Battle.DSL.Get(At(tile)),
                    new AddEffectBehaviourOptions { BondedEntity = Battle.DSL.Get(this[source].Entity), Turns = Battle.DSL.Direct(9) }),
                this[source]);
        return this;
    }

    public IEntity At(string unitOrTile) => _units.TryGetValue(unitOrTile, out var unit)
        ? unit.Entity
        : Battle.Tile(Number(unitOrTile.Split('/')[0]), Number(unitOrTile.Split('/')[1]));

    /// <summary>Why the target, or the caster, is not valid.</summary>
    public TargetingRule Reason(string target)
    {
        Start();
        var (state, caster) = (Battle.State, Caster);
        var ability = Battle.Runner.AbilitiesDatabase.GetActive(_ability);
        return Battle.Runner.OperationProcessor.SimulateEffects(caster, caster.GetUnitPosition(state), () =>
            ability.GetInvalidCasterReason(caster, caster.GetMainTile(state)) is { Type: not TargetingRule.None } reason
                ? reason
                : ability.GetInvalidTargetReason(caster, caster.GetTiles(state), At(target))).Type;
    }

    /// <summary>What has changed by what happens now.</summary>
    public string Tell(Action happening)
    {
        Remember();
        happening();
        var state = Battle.State;
        List<string> news = [];
        foreach (var (name, piece) in _units)
        {
            var (health, place, shield, stats) = _before[piece.Id];
            List<string> changes = [];
            if (!piece.IsAlive)
            {
                if (!TellsAll || _alive.Contains(piece.Id)) changes.Add("dead");
            }
            else
            {
                AddChange("", piece.Health - health);
                for (int i = 0; i < stats.Length; i++) AddChange(_allStats[i].ToString(), piece.Stat(_allStats[i]) - stats[i]);
                AddChange("Shield", Shield(piece.Entity) - shield);
                if (piece.Place != place) changes.Add($"@{piece.Place}");
                changes.AddRange(NewEffects(piece.Entity));
            }
            if (changes.Count > 0) news.Add($"{name} {string.Join(' ', changes)}");

            void AddChange(string stat, int change)
            {
                if (change != 0) changes.Add(stat + change.ToString("+0;-0", CultureInfo.InvariantCulture));
            }
        }
        foreach (var unit in Battle.Runner.InternalBattleQuery.GetAllAliveUnits())
            if (!_before.ContainsKey(unit.Id))
            {
                var health = unit.GetStat(StatType.Health, StatPart.Current);
                news.Add(string.Join(' ', [$"+{unit.GetUnitId()} {unit.GetMainTile(state)?.TileToPosition()} {health}", .. NewEffects(unit)]));
            }
        foreach (var effects in Battle.Runner.InternalBattleQuery.GetAllTiles().SelectMany(NewEffects).GroupBy(effect => effect))
            news.Add($"{effects.Count()} {effects.Key}");
        return string.Join(", ", news);
    }

    private void Remember()
    {
        var query = Battle.Runner.InternalBattleQuery;
        _before.Clear();
        _alive.Clear();
        _alive.UnionWith(query.GetAllAliveUnits().Select(unit => unit.Id));
        _oldEffects.Clear();
        _oldEffectsOf.Clear();
        foreach (var unit in query.GetAllUnits())
            _before.Add(unit.Id, (
                unit.GetStat(StatType.Health, StatPart.Current), unit.GetMainTile(Battle.State)?.TileToPosition().ToString() ?? "", Shield(unit),
                [.. (TellsAll ? _allStats : _stats).Select(stat => unit.GetStat(stat, StatPart.Current))]));
        foreach (var entity in query.GetAllUnits().Concat(query.GetAllTiles()))
        {
            List<EffectComponent> effects = [.. entity.GetOwnedEffects(Battle.State).Select(effect =>
            {
                var component = effect.GetComponent<EffectComponent>();
                _oldEffects[effect.Id] = component.Level;
                return component;
            })];
            if (effects.Count > 0) _oldEffectsOf[entity] = effects;
        }
    }

    private IEnumerable<string> NewEffects(IEntity entity)
    {
        var owned = entity.GetOwnedEffects(Battle.State).ToList();
        var news = owned
            .Where(effect => !_oldEffects.TryGetValue(effect.Id, out var level) || TellsAll && level != effect.GetEffectLevel())
            .Select(effect => effect.GetComponent<EffectComponent>()).Where(IsTold)
            .Select(effect => $"{effect.EffectType}{(TellsAll && effect.Level != 1 ? $"*{effect.Level}" : "")}{(effect.HasTurns ? $":{effect.RemainingTurns}" : "")}");
        if (!TellsAll || !_oldEffectsOf.TryGetValue(entity, out var old)) return news;
        var now = owned.ConvertAll(effect => effect.GetComponent<EffectComponent>());
        return news.Concat(old.Where(effect => !now.Contains(effect) && IsTold(effect)).Select(effect => $"{effect.EffectType}:0"));
    }

    // Some effects bring others along.
    private static bool IsTold(EffectComponent effect) =>
        effect.ParentEffect == EntityId.NO_ENTITY && !effect.EffectType.ToString().StartsWith("Stunned_", StringComparison.Ordinal);

    private static int Shield(IEntity unit) => unit.GetComponent<ShieldComponent>().RemainingValue;

    private static void Describe(UnitConfiguration unit, string word)
    {
        if (word.Split('=') is [var name, var value]) typeof(UnitConfiguration).GetField(name)!.SetValue(unit, Number(value));
        else if (word == "Kin") unit.VisualId = word;
        else if (word == AsWell) { }
        else if (word == "Motley") unit.Traits.AddRange(_motley);
        else if (word == "Mind") unit.Weapons = [new() { DamageProfileType = DamageProfileType.Psychic, Hits = 2, Range = 4 }];
        else if (word == "Bow") unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 4 });
        else if (Enum.TryParse(word, out UnitTrait trait)) unit.Traits.Add(trait);
        else if (Enum.TryParse(word, out UnitAffinity affinity)) unit.Affinity = affinity;
        else if (Enum.TryParse(word, out ActiveAbilityType ability)) unit.ActiveAbilities.Add(ability);
        else if (Enum.TryParse(word, out TriggeredAbilityType passive)) unit.PassiveAbilities.Add(passive);
        else unit.Faction = Enum.Parse<UnitFaction>(word).ToString();
    }

    private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
