/*
 * Carries the optional settings of a quest task, all nullable so that unset differs from a default
 * value. A handler reads just the settings it needs, and one built on TaskParameter counts nothing
 * while its own is missing.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The conditions of a task. A missing one does not restrict it.</summary>
public class TaskParametersDto
{
    public UnitClass? unitClass;
    public UnitAffinity? color;
    public DamageType? damageType;
    public DamageProfileType? damageProfileType;
    public string? heroId;
    public string? unitId;
    public string? factionId;
    public int? rank;
    public Level? level;
    public UnitTrait? factionTrait;
    public UnitTrait? trait;
    public GameMode? gameMode;
    /// <summary>
    /// An empty list is treated like a missing one when it is read through TaskParameter.GameModes.
    /// </summary>
    public List<GameMode>? gameModes;
    public string? gameModeTrack;
    public string? campaignId;
    public CampaignType? campaignType;
    public string? missionType;
}
