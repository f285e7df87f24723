using KalnCore;

namespace KalnBattle;

/// <summary>Describes a set of units. The code that has the units applies the filter.</summary>
public interface IUnitFilter;

/// <summary>Describes how a unit was defeated.</summary>
public interface IDefeatCircumstanceFilter;

public class UnitOrMachineFilter(UnitFilterTarget filterTarget) : IUnitFilter
{
    public readonly UnitFilterTarget FilterTarget = filterTarget;

    public bool IsUnit() => (FilterTarget & UnitFilterTarget.Unit) != 0;
    public bool IsMachine() => (FilterTarget & UnitFilterTarget.Machine) != 0;
}

/// <summary>Selects units of a class. In a battle machines match whatever the class.</summary>
public class UnitWithClassFilter(UnitClass unitClass) : IUnitFilter
{
    public readonly UnitClass Class = unitClass;
}

public class UnitWithQuestUnitIdFilter(string unitId) : IUnitFilter
{
    public readonly string UnitId = unitId;
}

public class UnitWithFactionFilter(string factionId) : IUnitFilter
{
    public readonly string FactionId = factionId;
}

public class UnitWithFactionTraitFilter(UnitTrait factionTrait) : IUnitFilter
{
    public readonly UnitTrait FactionTrait = factionTrait;
}

public class UnitWithAffinityFilter(UnitAffinity affinity) : IUnitFilter
{
    public readonly UnitAffinity Affinity = affinity;
}

public class UnitWithTraitFilter(UnitTrait trait) : IUnitFilter
{
    public readonly UnitTrait Trait = trait;
}

public class UnitWithoutTraitFilter(UnitTrait trait) : IUnitFilter
{
    public readonly UnitTrait Trait = trait;
}

public class UnitAtMinimumRarityFilter(Rarity rarity) : IUnitFilter
{
    public readonly Rarity Rarity = rarity;
}

public class UnitAtMinimumProgressionIndexFilter(int progressionIndex) : IUnitFilter
{
    public readonly int ProgressionIndex = progressionIndex;
}

public class UnitAtMinimumXpLevelFilter(Level level) : IUnitFilter
{
    public readonly Level Level = level;
}

public class UnitAtMinimumRankFilter(int rank) : IUnitFilter
{
    public readonly int Rank = rank;
}

/// <param name="useUnitConfigInsteadOfUnitEntity">Checks the unit's configuration instead of the entity; a unit without configuration matches.</param>
public class UnitWithDamageProfileFilter(DamageProfileType damageProfile, bool useUnitConfigInsteadOfUnitEntity) : IUnitFilter
{
    public readonly DamageProfileType DamageProfile = damageProfile;
    public readonly bool UseUnitConfigInsteadOfUnitEntity = useUnitConfigInsteadOfUnitEntity;
}

/// <summary>Selects units by the player who owned them first.</summary>
public class UnitFromPlayersFilter(List<PlayerId> possiblePlayerIds) : IUnitFilter
{
    public readonly List<PlayerId> PossiblePlayerIds = possiblePlayerIds;
}

/// <inheritdoc cref="UnitFromPlayersFilter"/>
public class UnitNotFromPlayersFilter : IUnitFilter
{
    public List<PlayerId> DisallowedPlayerIds = [];
}

/// <summary>Selects units by the team that owned them first.</summary>
public class UnitFromTeamsFilter : IUnitFilter
{
    public List<TeamId> PossibleTeamIds = [];
}

/// <inheritdoc cref="UnitFromTeamsFilter"/>
public class UnitNotFromTeamsFilter : IUnitFilter
{
    public List<TeamId> DisallowedTeamIds = [];
}

public class DefeatByDamageProfileFilter(DamageProfileType damageProfile) : IDefeatCircumstanceFilter
{
    public readonly DamageProfileType DamageProfile = damageProfile;
}

/// <summary>Selects defeats by an attacker that stood higher than the defeated unit.</summary>
public class DefeatFromHigherElevationFilter : IDefeatCircumstanceFilter;
