using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace KalnMeta;

/// <summary>Battles between units of the content as they are configured, without a player who owns them.</summary>
public sealed class ContentBattles(GameContent content)
{
    static readonly PlayerId _first = (PlayerId)11, _second = (PlayerId)12, _environment = (PlayerId)13;

    readonly UnitsConfigDto _units = content.Config.units;

    /// <summary>The battles of all campaigns; the first campaign's come first.</summary>
    public IReadOnlyList<CampaignConfigDto> Campaign { get; } = [.. content.Config.battles.campaigns.OrderBy(type => type.Key).SelectMany(type => type.Value).SelectMany(campaign => campaign.battles)];

    /// <summary>A campaign's battle.</summary>
    /// <param name="number">Its place in <see cref="Campaign"/>, counted from 1.</param>
    /// <param name="heroes">Ids, each with ":" and a level if it is not 1.</param>
    /// <param name="player">Who leads the heroes.</param>
    public BattleConfiguration CreateCampaignBattle(int number, IEnumerable<string> heroes, PlayerType player = PlayerType.Human)
    {
        var battle = Campaign[number - 1];
        return Create(battle.boardId, battle.spawnPointsSet, heroes, battle.GetEnemies(0, true, false), player);
    }

    /// <param name="board">The board's id.</param>
    /// <param name="spawnPointSet">Which of its sets.</param>
    /// <param name="own">Units of any kind: an id, with ":" and a level if it is not 1; empty for a free place.</param>
    /// <param name="enemies">Likewise; the computer leads them.</param>
    /// <param name="player">Who leads the own units.</param>
    public BattleConfiguration Create(string board, int spawnPointSet, IEnumerable<string?> own, IEnumerable<string?> enemies, PlayerType player)
    {
        var globals = content.Config.globalValues;
        var configuration = new BattleConfiguration
        {
            Id = board, SpawnPointSetIndex = spawnPointSet, DefaultActiveAbility = ActiveAbilityType.Brem_NormalAttack, UseGroupForAddUnit = true,
            Board = (content.Boards.Find(candidate => candidate.Id == board) ?? throw new ArgumentException($"there is no board '{board}'", nameof(board))).GetBattleConfigVersion(),
            Tiles = content.Tiles.ConvertAll(tile => tile.GetBattleConfigVersion()),
            Utilities = UtilitiesConfigurationParser.ParseAIUtilitiesConfiguration(content.Config.aiUtilities, new NullLogger()),
        };
        configuration.Targeting.EnableObscuringTerrain = true;
        (configuration.Damage.ElevationBonus, configuration.Damage.ClassBonus, configuration.Damage.AffinityBonus) = (globals.elevationBonus, globals.classBonus, globals.affinityBonus);
        (configuration.Damage.ArmorPercentage, configuration.Damage.DamageSpreadPercentage, configuration.Damage.KnockbackPercentage) = (globals.armorPct, globals.dmgSpread, globals.knockbackPct);
        (configuration.Damage.RangedInMeleeReductionPercentage, configuration.Damage.TrenchReductionPercentage) = (globals.rangeAdjacecyBonus, globals.trenchBonus);
        (configuration.Damage.AllowOverkill, configuration.Damage.OverkillDmgPctOfHealth) = (true, globals.overkillDmgPctOfHealth);
        foreach (var type in _units.damageProfiles.Keys) configuration.Damage.DamageProfiles[type] = UnitStats.GetDamageProfile(type, _units.damageProfiles);
        var effects = globals.unitEffectVariables;
        configuration.Effect = new()
        {
            PinnedDmgReductionPct = effects.pinnedDmgReductionPct, PinnedMovementReduction = effects.pinnedMovementReduction, StunnedMovement = effects.stunnedMovement,
            StunnedDmgReductionPct = effects.stunnedDmgReductionPct, LumivexDmgBonusPct = effects.lumivexDmgBonusPct, IceCritDmgBonusPct = effects.iceCritDmgBonusPct,
            ContaminatedArmorReductionPct = effects.contaminatedArmorReductionPct, MachineVengeanceExtraPct = effects.machineVengeanceExtraPct,
        };
        AddPlayer(_first, "player", player, TeamId.Team1_Default, own);
        AddPlayer(_second, "enemy", PlayerType.AI, TeamId.Team2_DefaultEnemy, enemies);
        AddPlayer(_environment, "Environment", PlayerType.Environment, TeamId.Environment, []);
        foreach (var id in _units.summons.Keys) Add(id);
        foreach (var (type, values) in GlobalAbilities.LoadPassives(globals))
            if (StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type)) configuration.Abilities.AddEnvironmentAbility(type, values);
            else configuration.Abilities.Add(type, values);
        foreach (var (trait, values) in GlobalAbilities.LoadTraits(globals)) configuration.Abilities.Add(trait, values);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        return configuration;

        void AddPlayer(PlayerId id, string name, PlayerType type, TeamId team, IEnumerable<string?> units)
        {
            configuration.Player.Players.Add(id, new() { Name = name, PlayerType = type, TeamId = team });
            configuration.Player.TurnOrder.Add(id);
            var places = units.ToList();
            configuration.PredefinedUnits.Add(new() { Id = id, Units = places.ConvertAll(unit => string.IsNullOrEmpty(unit) ? null! : (PredefinedUnit)unit) });
            foreach (var unit in places) Add(unit);
        }

        void Add(string? id)
        {
            if (string.IsNullOrEmpty(id) || configuration.Units.Exists(unit => unit.Id == id)) return;
            var unit = GetUnit(id);
            configuration.Units.Add(unit);
            foreach (var type in unit.ActiveAbilities) if (Ability(type.ToString()) is { } ability) configuration.Abilities.Add(type, ability);
            foreach (var type in unit.PassiveAbilities)
            {
                if (Ability(type.ToString()) is { } ability) configuration.Abilities.Add(type, ability);
                if (StaticBattleRules.TriggeredAbility.GetActiveThatShouldBeIncludedInConfig(type) is { } active && Ability(active.ToString()) is { } included) configuration.Abilities.Add(active, included);
            }
            foreach (var trait in unit.Traits)
                if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } type && Ability(type.ToString()) is { } ability) configuration.Abilities.Add(type, ability);
        }

        AbilityConfiguration? Ability(string name)
        {
            if (!_units.abilities.TryGetValue(name, out var ability)) return null;
            var result = ability.ToAbilityConfiguration();
            // What an ability summons has to be there.
            foreach (var constant in new[] { AbilityConstantType.unitId, AbilityConstantType.unitId_2, AbilityConstantType.unitId_3, AbilityConstantType.summonId, AbilityConstantType.unitIds })
                foreach (var id in result.GetStringArrayConstant(constant) ?? []) Add(id);
            foreach (var id in result.Variables.GetValueOrDefault(AbilityVariableType.unitToSpawn)?.Distinct() ?? []) Add(id);
            return result;
        }
    }

    /// <param name="id">With ":" and a level if it is not 1.</param>
    public UnitConfiguration GetUnit(string id)
    {
        var name = UnitNamingConventions.GetUnitIdWithoutLevel(id);
        var level = id.Length > name.Length ? int.Parse(id.AsSpan(name.Length + 1)) : 1;
        var unit = (BaseUnitConfigDto?)_units.npc.GetValueOrDefault(name) ?? (BaseUnitConfigDto?)_units.lineup.GetValueOrDefault(name) ?? _units.summons.GetValueOrDefault(name)
            ?? throw new ArgumentException($"there is no unit '{name}'", nameof(id));
        var stats = new UnitStats();
        stats.Init(unit, _units.damageProfiles);
        var own = unit switch
        {
            TieredUnitConfigDto enemy => enemy.stats[Math.Min(level, enemy.stats.Count) - 1],
            LineupUnitConfigDto hero => hero.stats,
            _ => new() { Health = 1 },
        };
        stats.Init(own);
        var alliance = _units.factions.GetValueOrDefault(unit.FactionId)?.traits ?? [];
        return new()
        {
            Id = id, VisualId = unit.visualId ?? name, QuestUnitId = unit.questUnitId ?? name, Faction = unit.FactionId, Affinity = unit.GetAffinity(), Class = unit.Class, Level = level,
            Health = stats.Health, Damage = stats.Damage, DamageType = stats.DamageType, Armor = stats.Armor, FixedArmor = stats.FixedArmor, ArmorType = stats.ArmorType,
            CritChance = stats.CritChance, CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage,
            Range = stats.Range, Movement = stats.Movement, NumberOfMembers = stats.NumberOfMembers, Weapons = stats.Weapons ?? [],
            AbilityVariablesMultiplierPercentage = _units.heroProgressionSteps[own.ProgressionIndex].AbilityStatMultiplierPct,
            ActiveAbilities = Parse<ActiveAbilityType>(unit.activeAbilities), PassiveAbilities = Parse<TriggeredAbilityType>(unit.passiveAbilities),
            ActiveAbilityLevel = new(level), PassiveAbilityLevel = new(level),
            Traits = [.. (unit.traits ?? []).Union(alliance)],
        };

        static List<T> Parse<T>(List<string>? names) where T : struct, Enum => [.. (names ?? []).Select(Enum.Parse<T>)];
    }
}
