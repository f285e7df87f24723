/*
 * Sorts the names of animator states into one array for each activity, so that code can ask for an
 * activity instead of a single state. No name stands in two groups, so a state found in one
 * belongs to no other.
 */
namespace KalnClient;

/// <summary>The names of an animator's states, grouped by the unit's activity.</summary>
public static class UnitAnimationConstants
{
    /// <summary>
    /// Similar names can fall into different groups: "Charge_Move_Idle" is idle, but "Charge_Move"
    /// is movement, and "spawn_hit" is a hit, not a spawn.
    /// </summary>
    public static readonly string[] IdleAnimationStates =
    [
        "Idle", "ShieldIdle", "spawn_loop", "Summon_Loop", "ShootIdle", "Ability_1_Idle", "Guard", "Burrowed_Idle", "Pokka_Loading_Idle",
        "Charge_Move_Idle", "Ability_1_Aim", "Loading_Idle", "Aiming", "Sweeps_Holding_Idle", "Strikes_Holding_Idle", "Unleashed_Holding_Idle",
    ];
    public static readonly string[] SpawnAnimationStates = ["Spawn"];
    public static readonly string[] MoveAnimationStates = ["Move", "Charge_Move"];
    public static readonly string[] AttackAnimationStates =
    [
        "Attack", "Attack_2", "Attack_3", "Ability_1", "Ability_1_short", "Ability_2", "Ability_3", "Ability_4", "Ability_FollowUp_1",
        "Ability_FollowUp_2", "Ability_FollowUp_3",
    ];
    public static readonly string[] DeathAnimationStates = ["Death"];
    public static readonly string[] HitAnimationStates = ["Hit", "ShelledUpHit", "spawn_hit", "Summon_Hit", "SpecialBlock", "Alternate_Hit", "Holding_Hit"];
    public static readonly string[] RemovedAnimationStates = ["Removed"];
    public static readonly string[] RevivingAnimationStates = ["Death_Reverse"];
}
