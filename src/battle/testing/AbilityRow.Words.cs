/*
 * Turns the words of a row into the units, board, numbers and steps of Test, which is later played
 * with and without the ability. The constructor cuts the line into parts and calls ReadAbility,
 * then ReadNumber for each number, ReadUnits once and ReadStep for each step. This order matters:
 * numbers are filed under the ability, units receive it, and steps look up units in _current and
 * ask whether User is a machine. Text that fits no word ends in a FormatException that quotes it,
 * so that ReadAll can report the line and go on.
 */
using System.Globalization;

namespace KalnBattle;

// Reading of the line
public sealed partial class AbilityRow
{
    /// <summary>
    /// The enums are tried in a fixed order, so a name that occurs in several counts as an active
    /// ability first, then as a passive one, a trait and an effect. At most one of the four
    /// properties is set.
    /// </summary>
    private void ReadAbility(string name)
    {
        // With "-" nothing is set. IsUse is then true for every step, so the comparison battle
        // runs none of them.
        if (name == "-") return;
        if (Enum.TryParse(name, out ActiveAbilityType active)) Active = active;
        else if (Enum.TryParse(name, out TriggeredAbilityType passive)) Passive = passive;
        else if (Enum.TryParse(name, out UnitTrait trait)) Trait = trait;
        else Effect = Enum.TryParse(name, out EffectType effect) ? effect : throw new FormatException($"{Name}: there is no ability, trait or effect '{name}'");
        // IsOfBoard looks at Passive, so this must follow the parsing above. An environment
        // ability belongs to the battle here, and ReadUnits does not give it to the user.
        if (IsOfBoard) Test.Options.EnvironmentAbility = Passive;
    }

    private void ReadNumber(string word)
    {
        // The words "overkill", "wins" and "wave" concern the whole battle and return early, so
        // they add no entry to the ability configurations.
        var (name, value) = Split(word, "=");
        if (name == "overkill")
        {
            (Test.Options.EnableOverkill, Test.Options.OverkillDmgPctOfHealth) = (true, Number(value));
            return;
        }
        if (name == "wins")
        {
            // Only 1 keeps the victory conditions; with any other number CreateBattle clears them,
            // as it does without this word.
            _endsWithLastEnemy = Number(value) == 1;
            return;
        }
        if (name == "wave")
        {
            // The value is kept as text, not read as a number, and the word may be repeated to add
            // more units.
            Test.UnitsToSpawnInWave.Add(value);
            return;
        }
        // The number may belong to another passive ability, which is named before the dot.
        var passive = Passive;
        // In "Other.dmg=40", passive becomes Other and name becomes "dmg". Without a dot both keep
        // their values.
        if (name.Split('.') is [var other, var own]) (passive, name) = (Enum.Parse<TriggeredAbilityType>(other), own);
        AbilityTestConfig config = new();
        var isVariable = Enum.TryParse(name, out AbilityVariableType variable);
        if (isVariable) config.Variables.Add(new() { Key = variable, Value = value });
        // This is tested even after a variable was found, so a name that is in both enums is
        // stored as both. Only a name that is neither, and not "attack", is an error.
        if (Enum.TryParse(name, out AbilityConstantType constant)) config.Constants.Add(new() { Key = constant, Value = value });
        else if (name == "attack") config.AttackRangeType = Enum.Parse<AttackRangeType>(value);
        else if (!isVariable) throw new FormatException($"{Name}: there is no number '{name}'");
        // Each word adds its own entry with its own configuration: "dmg=40 range=2" gives two
        // entries for the same ability. When the row tests an active ability, Passive is None, so
        // a number without a dot goes to the active ability and one with a dot to the passive
        // ability it names.
        if (Active != ActiveAbilityType.None && passive == Passive) Test.ActiveAbilityConfigs!.Add(new() { Ability = Active, Config = config });
        else Test.PassiveAbilityConfigs!.Add(new() { Ability = passive, Config = config });
    }

    /// <summary>
    /// Entries for platforms, territories and tiles change the board at once, while units are
    /// collected first and built afterwards. No unit is in _current during that first loop, so such
    /// entries can name places only as column/row.
    /// </summary>
    private void ReadUnits(string text, Func<string, string?> ownerOf)
    {
        List<string> units = [];
        // A unit has a name of one letter, so in "A 4/4" the space is at index 1. In "Grass 3/4"
        // it is at index 5, which makes the entry a tile: "Grass" becomes the id of the tile in
        // column 3, row 4.
        foreach (var entry in Entries(text))
        {
            if (entry.StartsWith(PlatformWord, StringComparison.Ordinal))
            {
                Test.Board!.BossPlatforms.Add(new() { Tiles = TilesOf(entry[PlatformWord.Length..]) });
                continue;
            }
            if (entry.StartsWith(TerritoryWord, StringComparison.Ordinal))
            {
                Test.Options.GameMode = SyncPvpRuleSet.Territories;
                Test.Board!.SpawnPointSets[0].GameModeTiles.Add(new() { GameMode = SyncPvpRuleSet.Territories, TerritoryTiles = TilesOf(entry[TerritoryWord.Length..]) });
                continue;
            }
            // Longer names are those of tiles.
            if (entry.IndexOf(' ') is not (> 1 and var end)) units.Add(entry);
            else if (PlaceOf(entry[(end + 1)..]) is var place) Test.Board!.GetTile(place.Col, place.Row)!.TileId = entry[..end];
        }
        // The units in Usual do not include the user, so a row without a bar gets it at 3/4.
        var user = units.FindIndex(unit => unit.StartsWith(UserName + " ", StringComparison.Ordinal));
        if (user < 0) units.Insert(0, UserName + " 3/4");
        // The user comes first, because other units may copy its type.
        else if (user > 0) (units[0], units[user]) = (units[user], units[0]);
        foreach (var words in units.Select(unit => unit.Split(' ')))
        {
            var (name, isEnemy) = (words[0], char.IsUpper(words[0][0]));
            // These are starting values, which the words after the name may replace.
            PredefinedAbilityUnit unit = new()
            {
                TeamPlayerIndex = isEnemy ? TeamWithPlayerIndex.Team2Player1 : TeamWithPlayerIndex.Team1Player1, Health = Health, FixedArmor = 0, Movement = 3,
                Weapons = [new() { DamageProfile = DamageProfileType.Physical, IsMelee = true }],
            };
            // Other units take their id from their letter: 'D' - 'A' is 3, the fourth enemy. The
            // valid letters are A to H for enemies and f to k for friends.
            if (name == UserName)
            {
                User = unit;
                // Traits and effects are not looked up. Without an owner the user gets the last
                // friendly id and keeps the stats set here.
                var owner = Trait == null && Effect == null ? ownerOf((Active != ActiveAbilityType.None ? Active.ToString() : Passive.ToString())) : null;
                (unit.UnitId, unit.TakeStatsFromConfig) = (owner ?? _friends[^1], owner != null);
                if (!IsOfBoard) (unit.Ability, unit.Passive) = (Active, Passive);
                if (Trait is { } trait) unit.Traits.Add(trait);
            }
            else unit.UnitId = isEnemy ? _enemies[name[0] - 'A'] : _friends[name[0] - 'f'];
            // The words come after the id is chosen, so that "id=" and "kin" can replace it, and
            // before the place is recorded below, because they set the column and row.
            foreach (var word in words[1..]) Describe(unit, word);
            Test.PredefinedUnits.Add(unit);
            // Both dictionaries start with the same tile object. A move must therefore replace the
            // entry in _current and not change the tile, or _places would lose the starting place
            // that Play and "returns" need. A machine has no entry, so steps cannot find it by its
            // letter.
            if (!unit.IsMachine) _current[name] = _places[name] = new() { Col = unit.Col, Row = unit.Row };
        }
    }

    /// <summary>
    /// Words are applied from left to right, and later ones win: "id=" turns TakeStatsFromConfig
    /// on, while "range=", "hits=" and "weapon=" turn it off, so "range=2 id=x" and "id=x range=2"
    /// differ. A bare word is tried as a trait, faction, active and passive ability, in this order.
    /// </summary>
    private void Describe(PredefinedAbilityUnit unit, string word)
    {
        if (word.Split('=') is [var name, var value])
        {
            switch (name)
            {
                case "id": (unit.UnitId, unit.TakeStatsFromConfig) = (value, true); break;
                case "range": (unit.TakeStatsFromConfig, unit.Weapons[0].IsMelee, unit.Weapons[0].Range) = (false, false, Number(value)); break;
                case "hits": (unit.TakeStatsFromConfig, unit.Weapons[0].Hits) = (false, Number(value)); break;
                case "weapon": (unit.TakeStatsFromConfig, unit.Weapons[0].DamageProfile) = (false, Enum.Parse<DamageProfileType>(value)); break;
                // May be repeated, once for each further tile. It can also name a unit that stands
                // earlier in the list.
                case "on":
                    var place = PlaceOf(value);
                    unit.OtherFeetPositions.Add(new() { Col = place.Col, Row = place.Row });
                    break;
                // Any other name must be exactly that of a public field of the unit, including
                // case, and the field must accept an int. Renaming such a field thus changes the
                // words that rows may use.
                default: (typeof(PredefinedAbilityUnit).GetField(name) ?? throw new FormatException($"{Name}: units have no '{name}'")).SetValue(unit, Number(value)); break;
            }
        }
        else if (word.Contains('/')) (unit.Col, unit.Row) = (PlaceOf(word).Col, PlaceOf(word).Row);
        else if (word == "machine") unit.IsMachine = true;
        else if (word == "boss") unit.IsBoss = true;
        else if (word == "too") (unit.Ability, unit.Passive) = (Active, Passive);
        else if (word == "kin") (unit.UnitId, unit.TakeStatsFromConfig) = (User.UnitId, User.TakeStatsFromConfig);
        else if (Enum.TryParse(word, out UnitTrait trait)) unit.Traits.Add(trait);
        else if (Enum.TryParse(word, out UnitFaction faction)) unit.FactionId = faction.ToString();
        else if (Enum.TryParse(word, out ActiveAbilityType active)) unit.AdditionalAbility.Add(active);
        else unit.AdditionalPassive.Add(Enum.TryParse(word, out TriggeredAbilityType passive) ? passive : throw new FormatException($"{Name}: nothing about a unit is called '{word}'"));
    }

    /// <summary>
    /// Places are looked up while the line is read, not during the battle. If an ability pushes a
    /// unit, later steps still look for it at its old place, unless they name the tile.
    /// </summary>
    private void ReadStep(string[] words)
    {
        // The first matching pattern wins, so special forms must stay above general ones:
        // "machine" before any other target of "blasts", degrees before a place for "faces", and a
        // change with "=" before a tile effect. A single word that fits nothing else is a target:
        // "A" means that the user uses the active ability on A.
        TestBattleAction step = words switch
        {
            ["end"] or ["end", _] => new() { Type = TestBattleActionType.SkipTurn },
            ["wait", var seconds] => new() { Type = TestBattleActionType.Wait, Seconds = float.Parse(seconds, CultureInfo.InvariantCulture) },
            [var who, "hits", var whom] => new() { Type = TestBattleActionType.Attack, From = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "heals", var whom] => new() { Type = TestBattleActionType.Ability, Ability = ActiveAbilityType.Heal, From = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "uses", var whom] => Use(Active, who, whom),
            [var who, "uses", var ability, var whom] => Use(Enum.Parse<ActiveAbilityType>(ability), who, whom),
            [var who, "aims", var where] => new() { Type = TestBattleActionType.AbilityToTile, Ability = Active, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "goes", var where] => new() { Type = TestBattleActionType.Move, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "slides", var where] => new() { Type = TestBattleActionType.Displace, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "flies", var where] => new() { Type = TestBattleActionType.Fly, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "rises", var where] => new() { Type = TestBattleActionType.Resurrect, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "flees", var whom] => new() { Type = TestBattleActionType.Flee, From = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "vanishes"] => new() { Type = TestBattleActionType.Remove, UnitAt = PlaceOf(who) },
            [var who, "wounds", var whom, var damage] => new() { Type = TestBattleActionType.DirectDamage, From = PlaceOf(who), To = PlaceOf(whom), Amount = Number(damage) },
            [var who, "blasts", "machine", var chance] => new() { Type = TestBattleActionType.MachineDamage, From = PlaceOf(who), Amount = Number(chance) },
            [var who, "blasts", var whom, var damage] => new() { Type = TestBattleActionType.AbilityDamage, From = PlaceOf(who), To = PlaceOf(whom), Amount = Number(damage) },
            ["machine", "breaks"] => new() { Type = TestBattleActionType.DestroyMachine },
            [var who, "faces", var degrees] when int.TryParse(degrees, CultureInfo.InvariantCulture, out var turn) => new() { Type = TestBattleActionType.RotateTo, From = PlaceOf(who), Degrees = turn },
            [var who, "faces", var where] => new() { Type = TestBattleActionType.RotateTowards, From = PlaceOf(who), To = PlaceOf(where) },
            [var who, "shows", var change] when change.Split('=') is [var stat, var value] => new()
                { Type = TestBattleActionType.SetStatInView, UnitAt = PlaceOf(who), Stat = Enum.Parse<StatType>(stat), Amount = Number(value) },
            [var who, "returns"] => new() { Type = TestBattleActionType.AddPredefinedUnit, UnitAt = _places[who] },
            ["again"] => new() { Type = TestBattleActionType.RepeatAll },
            ["anew"] => new() { Type = TestBattleActionType.RestartBattle },
            [var who, "dies"] => new() { Type = TestBattleActionType.Kill, To = PlaceOf(who) },
            [var who, "recovers"] => new() { Type = TestBattleActionType.ResetAbility, UnitAt = PlaceOf(who) },
            [var who, "serves", var whom] => new() { Type = TestBattleActionType.SetParent, UnitAt = PlaceOf(who), To = PlaceOf(whom) },
            [var who, "brings", var unit, var where] => new() { Type = TestBattleActionType.Summon, From = PlaceOf(who), UnitId = unit == "kin" ? User.UnitId : unit, To = PlaceOf(where) },
            [UserName, "gets", var effect, var turns] when User.IsMachine => new() { Type = TestBattleActionType.AddMachineEffect, Effect = Enum.Parse<EffectType>(effect), Amount = Number(turns) },
            [var who, "gets", var effect, var turns] => new() { Type = TestBattleActionType.AddUnitEffect, To = PlaceOf(who), Effect = Enum.Parse<EffectType>(effect), Amount = Number(turns) },
            [var who, var change] when change.Split('=') is [var stat, var value] => new() { Type = TestBattleActionType.SetStat, UnitAt = PlaceOf(who), Stat = Enum.Parse<StatType>(stat), Amount = Number(value) },
            [var effect, var where] => new() { Type = TestBattleActionType.AddTileEffect, TileEffect = Enum.Parse<EffectType>(effect), To = PlaceOf(where) },
            [var change] when change.Split('=') is [var who, var health] => new() { Type = TestBattleActionType.SetHealth, UnitAt = PlaceOf(who), Points = Number(health) },
            [var target] => Use(Active, UserName, target),
            _ => throw new FormatException($"{Name}: nobody can '{string.Join(' ', words)}'"),
        };
        // "end 3" adds the same step object three times; everything else is added once.
        for (var i = words is ["end", var count] ? Number(count) : 1; i > 0; i--) Test.Actions.Add(step);
        // Later steps find the unit at its new place.
        if (step.Type is TestBattleActionType.Move or TestBattleActionType.Displace or TestBattleActionType.Fly or TestBattleActionType.Resurrect && _current.ContainsKey(words[0])) _current[words[0]] = step.To!;

        // A machine has no place to start from, so From stays null when the user is one, and To
        // stays null when the target is "machine". PlaceOf would throw for either.
        TestBattleAction Use(ActiveAbilityType ability, string who, string whom) => new()
        {
            Type = who != UserName || !User.IsMachine ? TestBattleActionType.Ability : whom == "machine" ? TestBattleActionType.MachineOnMachineAbility : TestBattleActionType.MachineAbility, Ability = ability,
            From = who == UserName && User.IsMachine ? null : PlaceOf(who), To = whom == "machine" ? null : PlaceOf(whom),
        };
    }

    /// <summary>
    /// Names of units go first; other text must be column/row, so "4/5" is column 4, row 5. For a
    /// unit, the tile object in _current itself is returned, so callers must not change it.
    /// </summary>
    private TestBattleActionTile PlaceOf(string unitOrTile)
    {
        if (_current.TryGetValue(unitOrTile, out var current)) return current;
        return unitOrTile.Split('/') is [var column, var row] ? new() { Col = Number(column), Row = Number(row) } : throw new FormatException($"{Name}: there is no unit or tile '{unitOrTile}' (units before the bar take the place of all usual ones)");
    }

    private List<BattleConfigPosition> TilesOf(string places) => [.. places.Split(' ').Select(PlaceOf).Select(tile => new BattleConfigPosition { Column = tile.Col, Row = tile.Row })];

    /// <summary>
    /// Fractions, empty text and numbers too large for an int become a FormatException too, which
    /// ReadAll can report, unlike an OverflowException.
    /// </summary>
    private int Number(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"{Name}: '{text}' is no number");

    /// <summary>
    /// Cuts at the first separator only, so the second part may contain more of them. The message
    /// leaves out Name, because the constructor cuts the line before it sets Name.
    /// </summary>
    private (string Before, string After) Split(string text, string separator)
    {
        var end = text.IndexOf(separator, StringComparison.Ordinal);
        return end < 0 ? throw new FormatException($"'{text}' lacks '{separator.Trim()}'") : (text[..end].Trim(), text[(end + separator.Length)..].Trim());
    }

    /// <summary>
    /// Blank entries vanish, so a trailing comma does no harm and an empty part gives an empty
    /// array.
    /// </summary>
    private static string[] Entries(string text) => text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// Range(2, 3) gives columns 2, 3 and 4, the middle of the seven columns.
    /// </summary>
    private static SpawnPointGroupConfiguration CreatePlaces(TeamWithPlayerIndex side, int row, MachineOfWarPosition machine) =>
        new() { TeamWithPlayerIndex = side, MachineOfWarPosition = machine, SpawnPoints = [.. Enumerable.Range(2, 3).Select(column => new SpawnPointConfiguration { Column = column, Row = row })] };

    /// <summary>
    /// Each row gets a new board, because ReadUnits changes its tiles and platforms. The outer list
    /// of tiles holds the 7 columns and each inner list the 9 rows. There must be a spawn point set
    /// at index 0, to which ReadUnits adds territories.
    /// </summary>
    private static BoardConfiguration CreateBoard() => new()
    {
        Id = "test", Width = Columns, Height = Rows,
        SpawnPointSets =
        [
            new()
            {
                SpawnPointGroups =
                [
                    CreatePlaces(TeamWithPlayerIndex.Team1Player1, 0, MachineOfWarPosition.Bottom), CreatePlaces(TeamWithPlayerIndex.Team2Player1, Rows - 1, MachineOfWarPosition.Top),
                ],
            },
        ],
        Tiles = [.. Enumerable.Range(0, Columns).Select(_ => new BoardTilesConfiguration { Tile = [.. Enumerable.Range(0, Rows).Select(_ => new BoardTileConfiguration { TileId = "Grass" })] })],
    };
}
