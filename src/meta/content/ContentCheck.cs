/*
 * Checks written content for broken references and harmful values. Run first compares the raw JSON
 * with the record types, then lets CheckParts run the single checks, and goes on to attacks,
 * integrity and power only while there are no findings. RunOverDelivered does less for content
 * from a host. The checks share the typed configuration, the JSON that gives each finding its
 * place, and _terms, the names of texts that are collected on the way and looked up by CheckTexts
 * at the end.
 */
using System.Text.RegularExpressions;
using KalnBattle;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Finds references to things that don't exist and values that would break the game, and adds them to the content's findings.</summary>
public sealed partial class ContentCheck
{
    /// <summary>Numbers of a hero's step that must not be 0: the hero would be worthless or never grow again.</summary>
    private static readonly string[] _stepNumbers = ["abilityPowerMultiplier", "AbilityStatMultiplierPct", "UnitStatMultiplierPct", "maxXpLevel", "maxRank"];
    /// <summary>Constants and variables whose values are ids of units.</summary>
    private static readonly string[] _unitNames = ["unitId", "unitToSpawn", "summonId", "heroId"];

    /// <summary>
    /// Beginnings of variable names that give a summoned unit its health; CheckSummons looks for
    /// them.
    /// </summary>
    private static readonly string[] _summonHealth = ["summonHp", "spawnHp", "objectHp"];

    /// <summary>In letters, twice as many as the longest one has.</summary>
    private const int LongestText = 700, MostTraits = 100;
    /// <summary>Words in the names of numbers that may be negative.</summary>
    private static readonly string[] _mayBeNegative = ["adjustment", "aura", "bonus", "modifier", "reduction", "fail"];

    /// <summary>
    /// The typed view of the content, used to look things up. _files holds the same content as JSON
    /// and is needed to say where a fault is, so most checks walk both with the same keys and
    /// indexes.
    /// </summary>
    private readonly WrittenContent _content;
    private readonly ContentFiles _files;
    private readonly UnitsConfigDto _units;
    /// <summary>
    /// Names of texts that the content needs. The checks add to it and CheckTexts reads it, so a
    /// name added after that is never looked up.
    /// </summary>
    private readonly HashSet<string> _terms = [];

    private ContentCheck(WrittenContent content) => (_content, _files, _units) = (content, content.Files, content.Config.units);

    /// <summary>
    /// Runs the full check of the game's own files. The order matters: each stage relies on what
    /// the earlier ones have made sure of, and the stages after CheckNamed run outside Attempt, so
    /// an exception in them reaches the caller.
    /// </summary>
    public static void Run(WrittenContent content)
    {
        var files = content.Files;
        RecordCheck.Run(files, files.Game, typeof(GameConfigDto));
        RecordCheck.Run(files, files.Global, typeof(GlobalConfigDto));
        RecordCheck.Run(files, files.Server, typeof(ServerContentDto));
        RecordCheck.Run(files, files.Tiles, typeof(List<TileConfiguration>));
        // With unreadable files too much would seem to be wrong.
        if (files.Findings.Count > 0) return;
        var check = new ContentCheck(content);
        check.CheckParts();
        // Attacks are checked only for the game's own files, because content from a host may lack the mark for attacks.
        files.Attempt(files.Game, check.CheckNamed);
        if (files.Findings.Count == 0) check.CheckAttacks();
        // This check names neither file nor place, and repeats some of the findings above.
        if (files.Findings.Count == 0) check.CheckIntegrity();
        // Power can only be computed when heroes and enemies are right.
        if (files.Findings.Count == 0) check.CheckPower();
    }

    /// <summary>Checks content from a host, which newer tools may have written. Unknown names are allowed, and the balance of battles is not checked.</summary>
    public static void RunOverDelivered(WrittenContent content)
    {
        // The comparison with the record types is left out here, because it would report names
        // that this version does not know.
        var check = new ContentCheck(content);
        if (content.Files.Findings.Count == 0) check.CheckParts();
        // Computing power looks up units, boards and numbers without checking them again, so it
        // must not start on content with findings.
        if (content.Files.Findings.Count > 0) return;
        // Units whose power can't be computed can't fight either, so an exception there counts, and what is found does not.
        content.Files.IsOneFindingEnough = false;
        check.CheckPower();
        content.Files.Findings.Clear();
    }

    /// <summary>
    /// CheckTexts has to stay last, since the parts before it fill _terms. If one of them ends
    /// early, the names it had not yet added are not looked up.
    /// </summary>
    private void CheckParts()
    {
        // Each part runs on its own, because bad content may end one of them with an exception.
        foreach (Action part in (Action[])[CheckRules, CheckRanges, CheckUnits, CheckAbilities, CheckBoards, CheckCampaigns, CheckTracks, CheckLiveEvents, CheckLoot, CheckShop, CheckQuests, CheckLetters, CheckNews,
            CheckGuilds, CheckAchievements, CheckTexts])
            _files.Attempt(_files.Game, part);
    }

    /// <summary>Runs the check that newer configurations from a host also go through.</summary>
    private void CheckIntegrity()
    {
        // The validator gives only a message, so the place is guessed from it: the first drop
        // table whose name stands in the message between two spaces, or else all drop tables. What
        // stands before the first ']: ' is cut off, and a message without it stays whole.
        var tables = _files.Game["loot"]!["dropTables"]!;
        new GameConfigIntegrityValidator(_content.Config, "", new Reporter(message =>
            _files.Report(tables.Children<JProperty>().FirstOrDefault(table => message.Contains($" {table.Name} ", StringComparison.Ordinal))?.Value ?? tables, message.Split("]: ", 2)[^1]))).Validate();
    }

    /// <summary>
    /// Checks single values and curves on which the growth of heroes and players depends.
    /// </summary>
    private void CheckRules()
    {
        var units = _files.Game["units"]!;
        var steps = units["heroProgressionSteps"]!;
        foreach (var name in new[] { "maxPowerLevelBeforeDownloadingDLC", "maxQuestLevelBeforeDownloadingDLC" }) CheckNumber(_files.Game["globalValues"]!, name);
        // An ambusher comes from a trait and not from an ability, so no 'summonHp' could give it
        // health.
        if (_files.Game["globalValues"]!["traitVariables"]?["ambushUnitToSpawn"] is { } ambusher && IsWithoutHealth((string)ambusher!)) _files.Report(ambusher, $"'{ambusher}' has no health of its own");
        // A cost that can't be read would be free.
        foreach (var cost in _files.Game["globalValues"]!["itemAscensionCosts"]?.Children<JProperty>().SelectMany(rarity => rarity.Value.Children<JProperty>()) ?? [])
            if (CostsParser.ParseCosts(cost.Name, 1) is null) _files.Report(cost.Value, $"there is no resource '{cost.Name}'");
        foreach (var step in steps) foreach (var name in _stepNumbers) CheckNumber(step, name);
        // With a highest maxXpLevel of 50, this curve needs 49 entries, one for each rise from
        // level 1. The ability curves below need 50, one for each level.
        CheckCurve(units["xpLevels"]!, _units.heroProgressionSteps.Max(step => (int)step.maxXpLevel.GetValue()) - 1, number => (int)number);
        foreach (var name in new[] { "active", "passive" }) CheckCurve(units["abilityPowerCurve"]![name]!, _units.heroProgressionSteps.Max(step => (int)step.maxXpLevel.GetValue()), number => (int)number);
        // A step may repeat the value of the step before but not fall below it. A missing number
        // counts as 0, so it shows up as a fall.
        foreach (var name in _stepNumbers) CheckCurve(steps, 1, step => (int?)step[name] ?? 0);
        CheckCurve(_files.Game["player"]!["powerLevelsConfig"]!, 1, level => (int?)level["power"] ?? 0);

        void CheckNumber(JToken place, string name)
        {
            // A missing number is treated like 0. The finding then points at the record that
            // should hold it.
            if ((int?)place[name] is null or 0) _files.Report(place[name] ?? place, $"'{name}' must not be 0");
        }
    }

    /// <summary>Checks all numbers for values that can't be meant, whatever the number is for.</summary>
    private void CheckRanges()
    {
        // Only the files of the game and the server are searched, at any depth.
        foreach (var number in _files.Game.Descendants().Concat(_files.Server.Descendants()).OfType<JValue>())
        {
            if (number.Type is not (JTokenType.Integer or JTokenType.Float) || number.Parent is not { } parent) continue;
            // A number in a list takes the name of the property that holds the list. In a list
            // within a list no name is found, so none of the exceptions that go by name apply to
            // it.
            var name = (parent as JProperty ?? parent.Parent as JProperty)?.Name ?? "";
            var value = Convert.ToDouble(number.Value, System.Globalization.CultureInfo.InvariantCulture);
            // Weights of the computer may be negative: it avoids such things.
            if (value < 0 && !number.Path.StartsWith("aiUtilities.", StringComparison.Ordinal) && !_mayBeNegative.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase)))
                _files.Report(number, $"'{name}' must not be negative");
            // Nobody is demoted beyond the last place of all.
            // Waits and days are told in milliseconds.
            else if (value > 0 && !ForeignJson.IsPossible(name, value) && value != PvpLeagueDto.CANNOT_BE_DEMOTED && !name.Contains("Cooldown", StringComparison.Ordinal) && !name.EndsWith("Date", StringComparison.Ordinal))
                _files.Report(number, $"'{name}' is far too large");
        }
    }

    /// <summary>
    /// Checks that a curve has at least the given length and never falls. The function turns an
    /// entry into the number to compare, so lists of numbers and lists of records can both be
    /// checked.
    /// </summary>
    private void CheckCurve(JToken curve, int length, Func<JToken, int> value)
    {
        if (curve.Count() < length) _files.Report(curve, $"it has {curve.Count()} entries, and {length} are needed");
        // Each entry is paired with the next one. For 10, 20, 15 the third is reported, equal
        // neighbours pass, and a curve with fewer than two entries has no pairs.
        foreach (var (before, after) in curve.Zip(curve.Skip(1)))
            if (value(after) < value(before)) _files.Report(after, "it is less than the one before");
    }

    /// <summary>
    /// Joins heroes, enemies and summoned units into one sequence with their common base type. The
    /// name of each kind is also its key in the JSON, which is how the place is found. The query
    /// runs anew each time it is enumerated.
    /// </summary>
    private IEnumerable<(string Id, BaseUnitConfigDto Unit, JToken Place)> AllUnits() =>
        from kind in new[] { ("lineup", _units.lineup.Keys.Select(id => (id, (BaseUnitConfigDto)_units.lineup[id]))), ("npc", _units.npc.Keys.Select(id => (id, (BaseUnitConfigDto)_units.npc[id]))),
            ("summons", _units.summons.Keys.Select(id => (id, (BaseUnitConfigDto)_units.summons[id]))) }
        from unit in kind.Item2 select (unit.id, unit.Item2, _files.Game["units"]![kind.Item1]![unit.id]!);

    /// <summary>
    /// The level is cut off the id first, so an id with a level is accepted whatever the level is.
    /// CheckEnemy looks at the level itself.
    /// </summary>
    private bool IsUnit(string id) => UnitNamingConventions.GetUnitIdWithoutLevel(id) is var name && (_units.npc.ContainsKey(name) || _units.lineup.ContainsKey(name) || _units.summons.ContainsKey(name));

    private void CheckUnits()
    {
        // Within one kind the dictionary keeps ids unique, so this set finds an id that two kinds
        // share.
        HashSet<string> ids = [];
        foreach (var (id, unit, place) in AllUnits())
        {
            if (!ids.Add(id)) _files.Report(place, "another unit has this id too");
            // Units with the same visualId share one name. FindTextsWithoutUnits builds its names
            // by the same rule, so both must change together.
            _terms.Add($"Units/{unit.visualId ?? id}_Name");
            if (unit.FactionId is null || !_units.factions.TryGetValue(unit.FactionId, out var faction)) _files.Report(place["FactionId"] ?? place, $"there is no faction '{unit.FactionId}'");
            else if (faction.traits is not { Count: > 0 }) _files.Report(place, $"the faction '{unit.FactionId}' belongs to no alliance");
            // Each unit of each battle gets them.
            else if (faction.traits.Count > MostTraits) _files.Report(place, $"the faction '{unit.FactionId}' has {faction.traits.Count} traits");
            // Both lists go through the same steps. Cutting the 9 letters of 'Abilities' off the
            // key leaves 'active' or 'passive' for the message. A missing list has no count, and
            // the loop does not start.
            foreach (var (key, names) in new[] { ("activeAbilities", unit.activeAbilities), ("passiveAbilities", unit.passiveAbilities) })
                for (var i = 0; i < names?.Count; i++)
                    if (!_units.abilities.ContainsKey(names[i])) _files.Report(place[key]![i]!, $"there is no ability '{names[i]}'");
                    else if (!IsRegistered(names[i], key == "activeAbilities")) _files.Report(place[key]![i]!, $"'{names[i]}' is no {key[..^9]} ability that units can have");
            for (var i = 0; i < unit.weapons?.Count; i++)
                if (!_units.damageProfiles.ContainsKey(unit.weapons[i].DamageProfile)) _files.Report(place["weapons"]![i]!, $"the damage profile {unit.weapons[i].DamageProfile} has no values");
            // Only heroes with a release status must have a weapon, and machines of war are
            // exempt.
            if (unit is LineupUnitConfigDto { releaseStatus: not null } && unit.weapons is not { Count: > 0 } && !UnitConfigUtil.IsMachineOfWar(_units, id)) _files.Report(place, "a hero needs a weapon");
            // One weapon with a range of 1 is enough. The count is tested first because TrueForAll
            // is also true for an empty list.
            if (unit.weapons?.Count > 0 && unit.weapons.TrueForAll(weapon => weapon.Range > 1)) _files.Report(place["weapons"]!, "it cannot strike a neighbour: every weapon has a range");
            // Brings the statistics into one form: a list by level for enemies, a list of one for
            // heroes. Other units get an empty list, which passes all three tests below.
            var stats = unit switch { TieredUnitConfigDto enemy => enemy.stats, LineupUnitConfigDto hero => [hero.stats], _ => Enumerable.Empty<UnitStatConfigDto?>() };
            // The test for null must come first, because the next two read each level without
            // asking.
            if (stats is null || stats.Any(level => level is null)) _files.Report(place, "it has no statistics");
            else if (stats.Any(level => level!.Health < 1)) _files.Report(place["stats"]!, "it has no health");
            else if (stats.Any(level => level!.CritChance >= 100 || level.BlockChance >= 100)) _files.Report(place["stats"]!, "a chance of 100 has no power");
            // Heroes without a release status may be unfinished, so their slots and upgrades are
            // not checked.
            if (unit is LineupUnitConfigDto { releaseStatus: not null } lineup && !UnitConfigUtil.IsMachineOfWar(_units, id)) CheckHero(lineup, place);
        }
        foreach (var faction in _units.factions.Keys) _terms.Add($"UnitDetails/Faction_{faction}");
    }

    private void CheckHero(LineupUnitConfigDto hero, JToken place)
    {
        if (hero.itemSlots?.Count != 3) _files.Report(place["itemSlots"] ?? place, "a hero has three slots for items");
        // The index of the list is the rank. Each rank needs exactly six upgrades, and each of
        // them must exist.
        for (var rank = 0; rank < hero.upgrades?.Count; rank++)
        {
            if (hero.upgrades[rank].Count != 6) _files.Report(place["upgrades"]![rank]!, "a rank has six upgrades");
            for (var i = 0; i < hero.upgrades[rank].Count; i++)
                if (!_content.Config.upgrades.ContainsKey(hero.upgrades[rank][i])) _files.Report(place["upgrades"]![rank]![i]!, $"there is no upgrade '{hero.upgrades[rank][i]}'");
        }
    }

    /// <summary>
    /// A unit can use an ability only if its name is in the enum for that kind, the rules of battle
    /// allow it, and the registrations can build it. As the list decides the enum, a passive name
    /// among the active abilities fails.
    /// </summary>
    private static bool IsRegistered(string name, bool active) => active
        ? Enum.TryParse(name, out ActiveAbilityType type) && StaticBattleRules.ActiveAbility.IsWhitelisted(type) && Registrations.All.Build(type) is not null
        : Enum.TryParse(name, out TriggeredAbilityType triggered) && StaticBattleRules.TriggeredAbility.IsWhitelisted(triggered) && Registrations.All.Build(triggered) is not null;

    /// <summary>
    /// Checks the names and values of all abilities. A unit's own list is checked in CheckUnits.
    /// </summary>
    private void CheckAbilities()
    {
        foreach (var (id, ability) in _units.abilities)
        {
            var place = _files.Game["units"]!["abilities"]![id]!;
            // A variant of an ability, such as "EnvFactionSummons:Skorrani", has its own numbers.
            var type = id.Split(':')[0];
            // An active ability is looked up by its whole id and a triggered one by the part
            // before the colon, so only triggered abilities can have variants.
            if (!Enum.TryParse<ActiveAbilityType>(id, out _) && !Enum.TryParse<TriggeredAbilityType>(type, out _)) _files.Report(place, $"nobody knows an ability '{id}'");
            // The first test that applies decides, so a constant gets at most one kind of finding.
            // Nine digits fit into an int, while ten may not, hence the limit on length. Names are
            // compared by their beginning, so a name that continues after 'unitId' is checked as
            // well.
            foreach (var (name, value) in ability.constants ?? [])
            {
                if (!Enum.TryParse<AbilityConstantType>(name, out _)) _files.Report(place["constants"]![name]!, $"abilities have no constant '{name}'");
                else if (value.Length > 9 && value.All(char.IsDigit)) _files.Report(place["constants"]![name]!, $"'{value}' is far too large");
                else if (_unitNames.Any(name.StartsWith)) CheckUnitIds(value, place["constants"]![name]!);
                else if (name.StartsWith("damageProfile") && value.Split(',').FirstOrDefault(profile => !Enum.TryParse<DamageProfileType>(profile, out _)) is { } wrong)
                    _files.Report(place["constants"]![name]!, $"there is no damage profile '{wrong}'");
            }
            // The first variable sets how many levels the ability has, and the others must match
            // it. Without variables it is null, and the loop below has nothing to do.
            var levels = ability.variables?.Values.FirstOrDefault()?.Count;
            foreach (var (name, values) in ability.variables ?? [])
            {
                var at = place["variables"]![name]!;
                // Values are ids of units or whole numbers, and both may be lists with commas. For
                // damage, 'minDmg' is paired with the 'maxDmg' variable of the same ending, level
                // by level: 5 against 4 is reported, and values that are no single number are
                // skipped there.
                if (!Enum.TryParse<AbilityVariableType>(name, out _)) _files.Report(at, $"abilities have no variable '{name}'");
                else if (values.Count != levels) _files.Report(at, $"it has {values.Count} levels, another variable {levels}");
                else if (_unitNames.Any(name.StartsWith)) foreach (var unit in values.Distinct()) CheckUnitIds(unit, at);
                else if (values.SelectMany(value => value.Split(',')).FirstOrDefault(value => !int.TryParse(value, out _)) is { } wrong) _files.Report(at, $"'{wrong}' is no number");
                else if (name.StartsWith("minDmg") && ability.variables!.TryGetValue("max" + name[3..], out var most)
                    && values.Zip(most).Any(pair => int.TryParse(pair.First, out var least) && int.TryParse(pair.Second, out var number) && least > number))
                    _files.Report(at, "the least damage is more than the most");
            }
            // Variants share the name of their ability, so the text is asked for without the part
            // after the colon.
            _terms.Add($"Abilities/{type}_Name");
            // Other abilities bring the objects that this one blows up.
            if (id != nameof(ActiveAbilityType.ExplosivePresents)) CheckSummons(ability, place);
        }

        void CheckUnitIds(string value, JToken place)
        {
            // A value may hold several ids, and each unknown one gets its own finding.
            foreach (var unit in value.Split(','))
                if (!IsUnit(unit)) _files.Report(place, $"there is no unit '{unit}'");
        }
    }

    /// <summary>Checks that each attack is marked as close combat or shot, since cover, counter-attacks and quests ignore others. Older configurations from a host may lack the mark.</summary>
    private void CheckAttacks()
    {
        // The mark is demanded only if the ability has a damage variable and, once built, attacks
        // a target directly. Triggered abilities do not parse here and are passed over.
        foreach (var (id, ability) in _units.abilities)
            if (ability.attackRangeType is null && ability.variables?.Keys.Any(name => name is "minDmg" or "dmg") == true
                && Enum.TryParse(id, out ActiveAbilityType type) && Registrations.All.Build(type)?.AbilityAttackType == AbilityAttackType.DirectTargetAttack)
                _files.Report(_files.Game["units"]!["abilities"]![id]!, "it strikes a target and needs an 'attackRangeType': Melee, Ranged, or Normal where that depends on the distance");
    }

    /// <summary>Checks that summoned units get health from the ability. Only objects that are stepped on need none.</summary>
    private void CheckSummons(AbilityConfigDto ability, JToken place)
    {
        // Only variables can give health. A constant with such a name does not count.
        var variables = ability.variables?.Keys.ToList() ?? [];
        foreach (var (name, value) in ability.constants ?? []) Check(name, value.Split(','), place["constants"]?[name]);
        foreach (var (name, values) in ability.variables ?? []) Check(name, values.Distinct(), place["variables"]?[name]);

        void Check(string name, IEnumerable<string> brought, JToken? at)
        {
            // Names that do not bring a unit are left alone.
            if (!_unitNames.Any(name.StartsWith)) return;
            // Without another number "hp" is what the ability heals or takes, not the health of the summoned unit.
            if (variables.Exists(variable => _summonHealth.Any(variable.StartsWith)) || variables.Contains("hp") && variables.Contains("dmg")) return;
            // Only the first such unit is named for each constant or variable.
            if (brought.FirstOrDefault(IsWithoutHealth) is { } unit) _files.Report(at!, $"'{unit}' would arrive without health: the ability has no 'summonHp'");
        }
    }

    /// <summary>
    /// True only for summoned units that are not Steppable. Heroes, enemies and unknown ids give
    /// false, so a caller that needs to know whether the unit exists must ask IsUnit.
    /// </summary>
    private bool IsWithoutHealth(string unit) => _units.summons.TryGetValue(unit, out var summon) && summon.traits?.Contains(UnitTrait.Steppable) != true;

    private void CheckBoards()
    {
        // Two tiles with the same id end this part with an exception, which Attempt in CheckParts
        // has to deal with.
        var tiles = _content.Tiles.ToDictionary(tile => tile.Id);
        // Boards with the same Tiles are checked once, and the findings name the file of the
        // first.
        foreach (var group in _content.Boards.GroupBy(board => board.Tiles))
        {
            var board = group.First();
            var file = $"boards/{board.Id}.txt";
            Report(board.SpawnPointSets.Count == 0, "", "it has no spawn points");
            // Tiles is a list of columns, so its length is the width, and each column has as many
            // tiles as the board is high.
            Report(board.Width != board.Tiles.Length || board.Tiles.Any(column => column.Tile.Length != board.Height), "", $"it is not {board.Width} tiles wide and {board.Height} high");
            // Worked out once for the board, as walking does not depend on the set of spawn
            // points.
            var reached = Reach(board, tiles);
            for (var i = 0; i < board.SpawnPointSets.Count; i++)
            {
                var set = board.SpawnPointSets[i];
                // Each set must serve both sides, because CheckBattle lets a battle choose any
                // set.
                foreach (var team in new[] { TeamId.Team1_Default, TeamId.Team2_DefaultEnemy })
                    Report(set.GroupForPlayer(team, TeamPlayerIndex.Player1) is not { SpawnPoints.Count: > 0 }, $"set {i}", $"{team} has no spawn points");
                // The walk begins at the first spawn point of the board, so this demands that all
                // points of all sets are connected with it, not only those of one set.
                foreach (var point in set.SpawnPointGroups.SelectMany(points => points.SpawnPoints))
                    Report(!reached.Contains((point.Column, point.Row)), $"set {i}", $"nobody can walk from the other side to the spawn point {point}");
            }
            Report(board.BossPlatforms.Exists(platform => !platform.IsComplete), "", "a boss platform is incomplete");
            var teleports = board.Tiles.Sum(column => column.Tile.Count(tile => tile.TileId is { } id && tiles[id].TriggeredAbilities.Contains(TriggeredAbilityType.TeleportTile)));
            // Teleport tiles must come as none, one pair or two pairs: 3 is reported, and so is 6.
            Report(teleports is not (0 or 2 or 4), "", $"it has {teleports} teleport tiles");

            // Boards are text files and not JSON, so there is no token to report, and the finding
            // is made by hand from file and path.
            void Report(bool wrong, string path, string message)
            {
                if (wrong) _files.Findings.Add(new(file, path, message));
            }
        }
    }

    /// <summary>The tiles that can be reached from the first spawn point.</summary>
    private static HashSet<(int, int)> Reach(BoardConfiguration board, Dictionary<string, TileConfiguration> tiles)
    {
        // An empty result means that no spawn point exists or that the first one cannot be walked
        // on. In the second case every spawn point is reported.
        HashSet<(int, int)> reached = [];
        if (board.SpawnPointSets.SelectMany(set => set.SpawnPointGroups).SelectMany(group => group.SpawnPoints).FirstOrDefault() is not { } start) return reached;
        // Holds tiles still to be looked at. The same tile can be on it several times.
        Stack<(int Column, int Row)> open = new([(start.Column, start.Row)]);
        while (open.TryPop(out var at))
        {
            // Add has to be the last condition: it is false for tiles already visited, which ends
            // the walk, and blocked tiles must not get into the result.
            if (board.GetTile(at.Column, at.Row) is not { ForceUnplayable: false } tile || tiles[tile.TileId].WalkableType != WalkableType.Walkable || !reached.Add(at)) continue;
            // Every second column lies half a tile further.
            var shift = at.Column & 1;
            // A tile has six neighbours. From column 2, row 5 the side columns are entered at rows
            // 5 and 4, but from column 3, row 5 at rows 6 and 5. Positions beyond the edge are
            // pushed too and dropped when they are taken off.
            foreach (var (column, row) in new[] { (0, 1), (0, -1), (1, shift), (1, shift - 1), (-1, shift), (-1, shift - 1) }) open.Push((at.Column + column, at.Row + row));
        }
        return reached;
    }

    private void CheckCampaigns()
    {
        foreach (var type in Enum.GetValues<CampaignType>())
        {
            var place = _files.Game["battles"]!["campaigns"]!;
            // A missing type is a fault even if no campaign of it is wanted, so an empty list has
            // to be written.
            if (!_content.Config.battles.campaigns.TryGetValue(type, out var campaigns)) { _files.Report(place, $"'{type}' is missing; it may be empty"); continue; }
            for (var c = 0; c < campaigns.Count; c++)
            {
                var campaign = campaigns[c];
                var at = place[type.ToString()]![c]!;
                // Event campaigns have a single part of any length.
                var part = type switch { CampaignType.Elite or CampaignType.EliteMirror => 8, CampaignType.Event => Math.Max(1, campaign.battles.Count), _ => 15 };
                // With parts of 15, 30 battles make two parts and 32 are reported. The smallest
                // part is 1, because an empty event campaign would otherwise divide by zero.
                if (campaign.battles.Count % part != 0) _files.Report(at["battles"]!, $"{campaign.battles.Count} battles make no whole parts of {part}");
                if (campaign.lastPlayableLevel > campaign.battles.Count) _files.Report(at["lastPlayableLevel"]!, $"there are {campaign.battles.Count} battles");
                // The last battle of a part needs a boss: with parts of 15 those are the indexes
                // 14 and 29.
                for (var i = 0; i < campaign.battles.Count; i++) CheckBattle(campaign.battles[i], at["battles"]![i]!, i % part == part - 1);
            }
        }
    }

    /// <summary>Compares the enemies' power of a battle with that of its neighbours. How hard a battle really is, only playing tells.</summary>
    private void CheckPower()
    {
        // How many battles on each side are compared.
        const int Neighbours = 2;
        ContentPower power = new(_content);
        ContentBattles battles = new(_content);
        // Counts battles across all campaigns in their order and is not set back, because the
        // expected heroes depend on how far the player has come. It is 1 for the first battle.
        var number = 0;
        foreach (var (type, campaign) in _content.Config.battles.campaigns.InOrder)
        {
            var c = _content.Config.battles.campaigns[type].IndexOf(campaign);
            // The share is the enemies' power divided by the power expected of the player.
            // ConvertAll visits the battles in order, on which the counter relies.
            var shares = campaign.battles.ConvertAll(battle => (double)power.OfEnemies(battle) / battles.GetExpectedHeroes(++number).Power);
            for (var i = 0; i < shares.Count; i++)
            {
                // The battle itself is left out, so that an outlier does not hide itself. At the
                // ends of a campaign there are fewer neighbours: the first battle has only the two
                // after it.
                List<double> around = [.. Enumerable.Range(i - Neighbours, 2 * Neighbours + 1).Where(other => other != i && other >= 0 && other < shares.Count).Select(other => shares[other]).Order()];
                // A campaign with a single battle has nothing to be compared with.
                if (around.Count == 0) continue;
                // The median, which one odd neighbour hardly moves. For 0.7, 0.8, 0.9 and 1.0 it
                // is 0.85, so shares above 1.7 or below 0.425 are reported. With an odd count both
                // indexes are the same.
                var usual = (around[(around.Count - 1) / 2] + around[around.Count / 2]) / 2;
                if (shares[i] > usual * 2 || shares[i] < usual / 2)
                    _files.Report(_files.Game["battles"]!["campaigns"]![type.ToString()]![c]!["battles"]![i]!["units"]!, FormattableString.Invariant(
                        $"the enemies have {shares[i]:0.00} of the power that is expected of the player, and {usual:0.00} in the battles next to it"));
            }
        }
    }

    private void CheckBattle(CampaignConfigDto battle, JToken place, bool isLast)
    {
        // The first three checks return, because the code below uses the board, the set and the
        // list of teams without asking again.
        if (_content.Boards.Find(board => board.Id == battle.boardId) is not { } board) { _files.Report(place["boardId"] ?? place, $"there is no board '{battle.boardId}'"); return; }
        // Sets count from 0, so with 2 sets only 0 and 1 are valid.
        if (battle.spawnPointsSet >= board.SpawnPointSets.Count) { _files.Report(place["spawnPointsSet"]!, $"the board {board.Id} has {board.SpawnPointSets.Count} sets"); return; }
        if (battle.units.Count != battle.playerTeams.Count) { _files.Report(place, "there must be as many playerTeams as units"); return; }
        if (battle.difficultyMultiplier == 0 || battle.spawnpoints == 0) _files.Report(place, "difficultyMultiplier and spawnpoints must not be 0");
        if (isLast && battle.GetBoss() is null) _files.Report(place, "the last battle of a part needs a boss");
        // GetBoss finds nothing if the named boss is not placed in the battle, which is different
        // from naming none.
        if (battle.boss is not null && battle.GetBoss() is null) _files.Report(place["boss"]!, $"'{battle.boss}' is not among the units");
        for (var i = 0; i < battle.units.Count; i++)
        {
            // Each list of units belongs to the team at the same index. A team without a group of
            // spawn points has 0 of them, so any unit is too many.
            var points = board.SpawnPointSets[battle.spawnPointsSet].GroupForPlayer(battle.playerTeams[i], TeamPlayerIndex.Player1)?.SpawnPoints.Count ?? 0;
            if (battle.units[i].Count > points) _files.Report(place["units"]![i]!, $"{battle.units[i].Count} units have {points} spawn points");
            // Empty entries are skipped here, although they count as units in the comparison with
            // the spawn points.
            for (var j = 0; j < battle.units[i].Count; j++)
                if (battle.units[i][j] is { Length: > 0 } unit) CheckEnemy(unit, place["units"]![i]![j]!);
        }
        // As elsewhere, the id may name a tutorial or a dialogue.
        foreach (var (trigger, tutorial) in battle.tutorials ?? [])
            if (_content.Tutorials[tutorial] is null && !_content.Config.dialogues.ContainsKey(tutorial)) _files.Report(place["tutorials"]![trigger]!, $"there is no tutorial '{tutorial}'");
        foreach (var reward in place["loot"]?.Children<JProperty>() ?? []) CheckRewards(reward.Value);
    }

    private void CheckEnemy(string unit, JToken place)
    {
        // The statistics of an enemy are a list by level, so with 10 entries level 11 is reported.
        // For heroes and summoned units the level is not compared.
        if (!IsUnit(unit)) _files.Report(place, $"there is no unit '{unit}'");
        else if (_units.npc.TryGetValue(UnitNamingConventions.GetUnitIdWithoutLevel(unit), out var enemy) && (int)UnitNamingConventions.GetLevelFromUnitId(unit) > enemy.stats.Count)
            _files.Report(place, $"it has {enemy.stats.Count} levels");
    }

    /// <summary>
    /// Checks all drop tables, chests and levels of players for valid rewards, and lists for
    /// entries that are there twice.
    /// </summary>
    private void CheckLoot()
    {
        var loot = _files.Game["loot"]!;
        foreach (var table in loot["dropTables"]!.Children<JProperty>())
        {
            foreach (var entry in table.Value["rewards"]!) CheckRewards(entry["reward"]!);
            CheckTwice(table.Value["rewards"]!);
        }
        CheckTwice(_files.Game["units"]!["heroProgressionSteps"]!);
        foreach (var track in loot["tieredProgressRewards"]?.Children<JProperty>() ?? []) CheckTwice(track.Value);
        // Only entries of the type 'dropTable' lead to another table. A circle among them would
        // have no end when loot is drawn.
        CheckCycles(loot["dropTables"]!, table => table["rewards"]!.Where(entry => (string?)entry["type"] == "dropTable").Select(entry => (string)entry["reward"]!));
        // Upgrades are made from other upgrades, so the same search is used. One without crafting
        // has no parts.
        CheckCycles(_files.Game["upgrades"]!, upgrade => upgrade["crafting"]?.Select(part => (string)part["id"]!) ?? []);
        foreach (var chest in loot["chests"]!.Children<JProperty>())
            foreach (var tier in chest.Value) CheckRewards(tier["rewards"]!);
        foreach (var level in _files.Game["player"]!["powerLevelsConfig"]!) CheckRewards(level["rewards"] ?? new JArray());
    }

    /// <summary>Reports entries that stand in a list twice: an amount should be a number.</summary>
    private void CheckTwice(JToken entries)
    {
        // Entries are compared as compact JSON text, so the same fields in another order are not
        // seen as equal.
        HashSet<string> seen = [];
        foreach (var entry in entries) if (!seen.Add(entry.ToString(Newtonsoft.Json.Formatting.None))) _files.Report(entry, "it is there twice");
    }

    /// <summary>Reports records that contain or need themselves, and parts that do not exist.</summary>
    private void CheckCycles(JToken records, Func<JToken, IEnumerable<string>> parts)
    {
        // Records that have been followed once. They are not followed again from another start,
        // which keeps the search short and avoids repeated findings.
        HashSet<string> done = [];
        foreach (var record in records.Children<JProperty>()) Follow(record, []);

        // Goes down depth first, with the names from the start to this record in way. Each call
        // gets its own copy of the list, so branches next to each other do not mix.
        void Follow(JProperty record, List<string> way)
        {
            // This must be asked before done, which already holds every record on the way. For A,
            // B, A the third call finds A in the way and reports B, whose part closes the circle.
            if (way.Contains(record.Name)) _files.Report(records[way[^1]]!, $"it leads back to '{record.Name}'");
            else if (done.Add(record.Name))
                foreach (var part in parts(record.Value))
                    if (records[part]?.Parent is JProperty next) Follow(next, [.. way, record.Name]);
                    else _files.Report(record, $"there is no '{part}'");
        }
    }

    /// <summary>Checks a reward such as "upg:2%1/4", or a list of rewards.</summary>
    private void CheckRewards(JToken rewards)
    {
        // Lists may be nested, and each entry is checked on its own.
        if (rewards is JArray list) { foreach (var entry in list) CheckRewards(entry); return; }
        if (!RewardForm().IsMatch((string)rewards!)) { _files.Report(rewards, $"'{rewards}' is no reward such as 'gold:100' or 'upg:2%1/4'"); return; }
        // The name is what stands before the amount or the chance: 'upg' for 'upg:2%1/4'.
        var name = ((string)rewards!).Split(':', '%')[0];
        // Asks the calculator that knows the names of rewards instead of keeping a second list.
        // Only the type of the answer matters, so the amount is 1.
        var reward = new LootCalculator(_content.Config, new NullLogger()).GetRewardBySpecificName(name, 1);
        // Bonuses of events are unknown to the calculator and allowed by name. For heroes and
        // shards the id is all that follows the first underscore, so ids may contain underscores
        // themselves.
        if (reward.Type == RewardType.Unknown && !LootCalculator.EventBonuses.Contains(name)) _files.Report(rewards, $"there is no reward '{name}'");
        else if ((name.StartsWith("hero_") || name.StartsWith("shards_")) && !_units.lineup.ContainsKey(name[(name.IndexOf('_') + 1)..])) _files.Report(rewards, $"'{name}' names no hero");
    }

    /// <summary>
    /// Adds the last names of texts, checks the texts themselves, and then compares both.
    /// </summary>
    private void CheckTexts()
    {
        foreach (var trait in AllUnits().SelectMany(unit => unit.Unit.traits ?? []).Distinct()) _terms.UnionWith([$"Traits/{trait}_Name", $"Traits/{trait}_Description"]);
        _terms.UnionWith(_content.Config.upgrades.Keys.Select(upgrade => $"Upgrades/{upgrade}_name"));
        _terms.UnionWith(_content.Config.battles.campaigns.SelectMany(type => type.Value.SelectMany(campaign => new[] { $"Campaigns/{type.Key}_{campaign.id}_name", $"Campaigns/{type.Key}_{campaign.id}_description" })));
        _terms.UnionWith(_units.damageProfiles.Keys.Select(profile => $"UnitDetails/DamageProfile_{profile}_Name"));
        _terms.UnionWith(_content.Tiles.SelectMany(tile => new[] { $"Tiles/{tile.Id}", $"Tiles/{tile.Id}Description" }));
        // A line without a nameKey yields an empty name, which is filtered out so that no text is
        // demanded for it.
        _terms.UnionWith(_content.Config.dialogues.Values.SelectMany(lines => lines).SelectMany(line => (line.textKeys ?? []).Append(line.nameKey ?? "")).Where(term => term != ""));
        // The texts of the game and all translations are checked for form and length.
        foreach (var text in _files.Translations.Values.Prepend(_files.Texts).SelectMany(texts => texts.Properties()))
        {
            if (text.Value.Type != JTokenType.String) _files.Report(text, "it is no text");
            // Only news can be scrolled. Any other text this long would cover the screen.
            else if (text.Value.ToString().Length > LongestText && !text.Name.StartsWith("News/", StringComparison.Ordinal)) _files.Report(text, "it is too long for a screen");
        }
        // Names are looked up only in the main texts, so a gap in a translation is not reported.
        // Sorting keeps the findings in the same order on each run.
        foreach (var term in _terms.Where(term => _files.Texts[term] is null).Order(StringComparer.Ordinal)) _files.Findings.Add(new("text/en.json", "", $"there is no text for '{term}'"));
    }

    /// <summary>Finds texts of units that no longer exist, as after renaming one. They do not harm players, so only the author of the content is told.</summary>
    public static void FindTextsWithoutUnits(WrittenContent content)
    {
        // Builds a new instance only to use AllUnits; none of the checks run.
        var units = new ContentCheck(content).AllUnits().Select(unit => unit.Unit.visualId ?? unit.Id).ToHashSet();
        // The id lies between 'Units/', which has 6 letters, and the last underscore, so
        // 'Units/old_hero_Name' gives 'old_hero'. Names without an underscore are skipped, as they
        // would have no end to cut at.
        foreach (var text in content.Files.Texts.Properties())
            if (text.Name.StartsWith("Units/") && text.Name.Contains('_') && !units.Contains(text.Name[6..text.Name.LastIndexOf('_')])) content.Files.Report(text, "there is no such unit");
    }

    /// <summary>
    /// A name, then an optional amount and an optional chance as a fraction. 'gold', 'gold:100' and
    /// 'upg%1/4' match, but 'gold:' and 'gold:-5' do not.
    /// </summary>
    [GeneratedRegex(@"^\w+(:\d+)?(%\d+/\d+)?$")]
    private static partial Regex RewardForm();
}
