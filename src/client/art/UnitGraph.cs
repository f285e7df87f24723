/*
 * Builds one animation graph for each number of shots and hands the same object to later callers.
 * Get looks it up under a lock, and Make fills it in a fixed order: parameters, states with their
 * clips, then transitions, where an earlier one goes before a later one. MakeClip turns a motion
 * into a clip that poses a UnitRig, and MakeAttack adds the timed events that abilities' views
 * wait for. The tables at the top drive the states, transitions and events, so their names must
 * agree with one another. As graphs are shared, whatever belongs to a single unit has to stay in
 * its Animator.
 */
using Engine;

namespace Art;

/// <summary>
/// Makes the animation graph that all kinds of units share. States and parameters have the names that the battle's views use; a few motions fill the states. Most parameters are both a flag and a trigger, as callers use either.
/// </summary>
internal static class UnitGraph
{
    /// <summary>
    /// Clips' events all carry this name; what tells them apart is the third value of the event,
    /// such as "fire" or "Impact".
    /// </summary>
    private const string Event = "Generic_Event";
    /// <summary>
    /// Keyed by the number of shots, and also the lock that guards itself.
    /// </summary>
    private static readonly Dictionary<int, AnimGraph> _made = [];

    /// <summary>The states that last while a flag is on.</summary>
    private static readonly (string Flag, string State)[] _holds =
    [
        ("LoadingIdle", "Loading_Idle"), ("AbilityIdle", "Ability_1_Idle"), ("Aiming", "Aiming"), ("Shooting", "ShootIdle"), ("ChargeIdle", "Charge_Move_Idle"), ("Charging", "Charge_Move_Idle"),
        ("GuardPosition", "Guard"), ("OverwatchPosition", "Guard"), ("ShelledUpIdle", "ShieldIdle"), ("Strikes", "Strikes_Holding_Idle"), ("Sweeps", "Sweeps_Holding_Idle"),
        ("Unleashed", "Unleashed_Holding_Idle"), ("PassiveLoop", "spawn_loop"), ("SummonStart", "Summon_Loop"), ("InitSpawnPose", "spawn_loop"),
    ];

    /// <summary>The idle states that no flag leads to; abilities play them by name.</summary>
    private static readonly string[] _otherIdles = ["Burrowed_Idle", "Pokka_Loading_Idle", "Ability_1_Aim"];

    /// <summary>The attacks, by the number that selects them.</summary>
    private static readonly (int Id, string State)[] _attacks =
        [(0, "Attack"), (1, "Ability_1"), (2, "Ability_2"), (3, "Attack_2"), (4, "Attack_3"), (5, "Ability_3"), (6, "Ability_4")];

    /// <summary>
    /// These start from whatever state the unit is in and need neither "Attack" nor "AbilityID".
    /// </summary>
    private static readonly (string Trigger, string State)[] _followUps =
        [("Shoot", "Ability_FollowUp_1"), ("AbilityAttack", "Ability_FollowUp_2"), ("Pull", "Ability_FollowUp_3")];

    /// <summary>The hits of units whose flag is on, as they look different.</summary>
    private static readonly (string Flag, string State)[] _hits =
        [("Block", "SpecialBlock"), ("ShelledUpIdle", "ShelledUpHit"), ("PassiveLoop", "spawn_hit"), ("SummonStart", "Summon_Hit"), ("Strikes", "Holding_Hit"), ("Sweeps", "Holding_Hit"), ("Unleashed", "Holding_Hit"),
            ("Aiming", "Alternate_Hit")];

    /// <summary>
    /// Sent at 0.35 of an attack's length, which in the cast of 1.4 is at 0.49.
    /// </summary>
    private static readonly string[] _beginnings =
    [
        "StartSpawning", "StartSpawningScarabs", "StartFiring", "StartShooting", "StartArc", "StartJump", "StartJumpingArc", "StartMove", "StartMoving", "StartEffect", "StartAbility",
        "StartHittingBack", "StartFlyOut", "summon", "spawn", "spawn1", "spawn2", "Spawn", "SpawnUnits", "start_flying", "ShowTiles", "ShowShield", "rotate", "spin", "Weld", "callToDarkness", "sword",
    ];
    /// <summary>
    /// Sent at UnitMotion.Release, together with the first "fire", "attack_0" and "Hex_0".
    /// </summary>
    private static readonly string[] _releases =
    [
        "Hit", "Impact", "Effect", "effect", "heal", "Fire", "Shake", "shake", "ScreenShake", "SpawnProjectile", "SpawnFireProjectiles", "SpawnMarkerProjectile", "SpawnSmoke", "SpawnScan", "SpawnIce",
        "SpawnBangs", "SpawnHealTrails", "LaunchBarrage", "LaunchMissiles", "LaunchProjectiles", "LaunchRocket", "OrderLaunch", "Release", "Repair", "BattleTinkererRepair", "Toss", "Vrazz", "Scream",
        "ApplyDamage", "ApplyEffect", "Displace", "Disappear", "Die", "ExecuteHeal", "FragBombExplosion", "hellfire", "invisible", "push", "suffer", "twisters", "flee", "flyout", "addDarkness", "x",
    ];
    /// <summary>
    /// Sent at 0.80 of each attack, and also when a unit arrives, so a name that is added here is
    /// heard in both cases.
    /// </summary>
    private static readonly string[] _endings = ["Finish", "land", "HitGround", "EndSwing", "FinishedSpawn", "WeldOff"];

    /// <summary>The other parameters. "Strike" is the stance of a unit with two ways to attack.</summary>
    private static readonly string[] _otherParameters =
    [
        "Strike",
        "Move", "Hit", "Block", "Death", "Revive", "Spawn", "Appear", "Impostor", "ChargeMove", "Dash", "Finish", "Land", "PassiveLoopEnd", "BreakToIdle", "Retreat", "Retreating", "Short",
        "SummonEnd", "FinishedFullThrottle", "MechAndPilot", "Attack",
    ];

    /// <summary>Returns the graph for a number of shots, which says how often the event "fire" comes in the clip of an ability.</summary>
    public static AnimGraph Get(int shots)
    {
        // Make runs inside the lock, so two callers with the same number can't build two graphs;
        // others wait meanwhile.
        lock (_made) return _made.TryGetValue(shots, out var graph) && graph != null ? graph : _made[shots] = Make(shots);
    }

    private static AnimGraph Make(int shots)
    {
        var graph = new AnimGraph { Name = "Unit" };
        graph.Parameters.Add(new("AbilityID", ParameterKind.Int));
        // The flags of _hits are not gathered here. Each of them must therefore also stand in
        // _otherParameters or _holds, as "Block" and "Aiming" do, or its transition would ask for
        // a parameter that the graph lacks.
        foreach (var name in _otherParameters.Concat(_holds.Select(h => h.Flag)).Concat(_followUps.Select(f => f.Trigger)).Concat(Enumerable.Range(0, 10).Select(i => $"AbilityBool_{i}")).Distinct())
        {
            graph.Parameters.Add(new(name, ParameterKind.Bool));
            graph.Parameters.Add(new(name, ParameterKind.Trigger));
        }

        var idle = MakeClip("unit_idle", 2.4f * UnitMotion.Sways, WrapMode.Loop, UnitMotion.Idle);
        AddState("Idle", idle);
        var (ready, aim, guard) =
            (MakeClip("unit_idle_ready", 2.4f, WrapMode.Loop, UnitMotion.Ready), MakeClip("unit_idle_aim", 2.4f, WrapMode.Loop, UnitMotion.Aim), MakeClip("unit_idle_guard", 2.4f, WrapMode.Loop, UnitMotion.Guard));
        // Distinct is needed because flags share states: "Guard" belongs to both "GuardPosition"
        // and "OverwatchPosition" but may be added only once.
        string[] idles = [.. _holds.Select(h => h.State).Concat(_otherIdles).Distinct()];
        foreach (var state in idles)
        {
            // States without a pose of their own here, such as "spawn_loop" and "Burrowed_Idle",
            // fall through to the plain idle clip.
            AddState(state, state switch
            {
                "Loading_Idle" or "Ability_1_Idle" or "Charge_Move_Idle" or "Strikes_Holding_Idle" or "Sweeps_Holding_Idle" or "Unleashed_Holding_Idle" => ready,
                "Aiming" or "ShootIdle" or "Ability_1_Aim" => aim,
                "Guard" or "ShieldIdle" => guard,
                _ => idle,
            });
        }

        var move = MakeClip("unit_move", 0.7f, WrapMode.Loop, UnitMotion.Move);
        AddState("Move", move);
        AddState("Charge_Move", move, 1.5f);

        AddState("Attack", MakeAttack("unit_attack", 0.9f, UnitMotion.Strike, 1));
        AddState("Attack_2", MakeAttack("unit_shoot", 0.9f, UnitMotion.Shoot, 1));
        AddState("Attack_3", MakeAttack("unit_shoot_again", 0.9f, UnitMotion.Shoot, 1));
        // Only these three clips depend on the number of shots; graphs for 3 and for 5 shots are
        // otherwise alike.
        var (cast, volley, blow) = (MakeAttack("unit_cast", 1.4f, UnitMotion.Cast, shots), MakeAttack("unit_volley", 1.3f, UnitMotion.Shoot, shots), MakeAttack("unit_blow", 1.1f, UnitMotion.Strike, shots));
        foreach (var (state, clip) in new[] { ("Ability_1", cast), ("Ability_1_short", blow), ("Ability_2", cast), ("Ability_3", volley), ("Ability_4", blow), ("Ability_FollowUp_1", volley), ("Ability_FollowUp_2", blow),
            ("Ability_FollowUp_3", blow) })
            AddState(state, clip);

        var hit = MakeClip("unit_hit", 0.45f, WrapMode.Once, UnitMotion.Hit);
        AddState("Hit", hit);
        // All these states play the same clip but keep their own names. "SpecialBlock" takes its
        // flag back, because every idle state leads to it while "Block" is on, and the unit would
        // block again as soon as it was idle.
        foreach (var state in _hits.Select(h => h.State).Distinct()) graph.States.Add(new(state, hit, 1, state == "SpecialBlock" ? [new Clear("Block")] : []));
        // A unit that was revived while it was hidden never played that clip. The flag is taken back, or the unit would rise again at its next death.
        graph.States.Add(new("Death", MakeClip("unit_death", 1.1f, WrapMode.Hold, UnitMotion.Die), 1, new Clear("Revive")));
        // The motion of dying runs backwards: it starts at share 1, lying, and ends at share 0.
        graph.States.Add(new("Death_Reverse", MakeClip("unit_revive", 1.1f, WrapMode.Once, (r, t) => UnitMotion.Die(r, 1 - t)), 1, new Clear("Revive")));
        // No transition leads here, so the state has to be played by name. Its clip holds, which
        // keeps the unit out of sight below the board until "Revive" or a transition from any
        // state.
        AddState("Removed", MakeClip("unit_removed", 0.1f, WrapMode.Hold, (r, _) => r.Move(UnitBuilder.Root, -6)));
        var arrive = MakeClip("unit_spawn", 0.9f, WrapMode.Once, UnitMotion.Arrive);
        foreach (var name in _endings.Append("Spawn")) arrive.Events.Add((0.5f, Event, name));
        AddState("Spawn", arrive);

        AddState("Cheer", MakeClip("unit_cheer", 1.6f, WrapMode.Once, UnitMotion.Cheer));

        // Death comes first, as it ends all other states.
        Go(null, "Death", 0.08f, ("Death", 1));
        Go("Death", "Death_Reverse", 0.1f, ("Revive", 1));
        Go("Removed", "Death_Reverse", 0.1f, ("Revive", 1));
        foreach (var trigger in new[] { "Spawn", "Appear", "Land" }) Go(null, "Spawn", 0.05f, (trigger, 1));
        // Must come before the loop below, whose transition for number 1 asks for less and would
        // win even when "Short" is on.
        Go(null, "Ability_1_short", 0.1f, ("Attack", 1), ("AbilityID", 1), ("Short", 1));
        foreach (var (id, state) in _attacks) Go(null, state, 0.1f, ("Attack", 1), ("AbilityID", id));
        // Catches numbers that _attacks doesn't list: "Attack" with "AbilityID" 7 still gives a
        // plain attack.
        Go(null, "Attack", 0.1f, ("Attack", 1));
        foreach (var (trigger, state) in _followUps) Go(null, state, 0.1f, (trigger, 1));

        idles = ["Idle", .. idles];
        // Hits start only from idle states and from other hits, so a new hit can interrupt the
        // last one, while an attack or a move isn't broken off.
        foreach (var from in idles.Concat(_hits.Select(h => h.State)).Append("Hit").Distinct())
        {
            // The order of _hits decides when several flags are on: with "Block" and "Aiming" the
            // unit blocks. The plain hit follows as the last choice.
            foreach (var (flag, state) in _hits) Go(from, state, 0.05f, ("Hit", 1), (flag, 1));
            Go(from, "Hit", 0.05f, ("Hit", 1));
        }
        foreach (var from in idles)
        {
            Go(from, "SpecialBlock", 0.05f, ("Block", 1));
            foreach (var flag in new[] { "ChargeMove", "Dash" }) Go(from, "Charge_Move", 0.12f, (flag, 1));
            foreach (var flag in new[] { "Move", "Retreating", "Retreat" }) Go(from, "Move", 0.12f, (flag, 1));
        }
        // Both flags must be off; a unit whose "Move" has ended keeps walking while "Retreating"
        // is on.
        Go("Move", "Idle", 0.15f, ("Move", 0), ("Retreating", 0));
        Go("Charge_Move", "Idle", 0.15f, ("ChargeMove", 0), ("Dash", 0));

        // Takes one flag for each state, the first in _holds, so that the ways back to "Idle" are
        // added once. Held states are entered from "Idle" alone, so a change from "Aiming" to
        // "Guard" passes through it.
        foreach (var (flag, state) in _holds.DistinctBy(h => h.State))
        {
            Go("Idle", state, 0.2f, (flag, 1));
            // Two flags may hold the same state, which only ends when both are off.
            Go(state, "Idle", 0.2f, [.. _holds.Where(h => h.State == state).Select(h => (h.Flag, 0f))]);
            // These end the state even while its flag is on. The flag should be off by then, as
            // "Idle" otherwise leads back.
            foreach (var end in new[] { "BreakToIdle", "PassiveLoopEnd", "SummonEnd", "Finish" }) Go(state, "Idle", 0.2f, (end, 1));
        }
        // Adds the way in for the flags that the loop above passed over: "Charging",
        // "OverwatchPosition" and "InitSpawnPose".
        foreach (var (flag, state) in _holds.Where(h => _holds.First(o => o.State == h.State) != h)) Go("Idle", state, 0.2f, (flag, 1));
        // Clips that play once return to "Idle" by themselves, without a condition. "Death" and
        // "Removed" hold their last pose and are left out. States must be added before this line
        // to get their way back.
        foreach (var state in graph.States.Where(s => s.Clip.Wrap == WrapMode.Once).ToArray()) graph.Transitions.Add(new(state.Name, "Idle", 0.15f, true));
        return graph;

        void AddState(string name, Clip clip, float speed = 1) => graph.States.Add(new(name, clip, speed));
        // Without "from" the transition starts from any state. In a condition, 1 and 0 mean on and
        // off for flags, but for "AbilityID" they are the number itself.
        void Go(string? from, string to, float fade, params (string, float)[] when) => graph.Transitions.Add(new(from, to, fade, false, when));
    }

    private static Clip MakeClip(string name, float length, WrapMode wrap, Action<UnitRig, float> motion) => new(name, length)
    {
        Wrap = wrap,
        Pose = (body, time) =>
        {
            if (body.Get<UnitRig>() is not { } rig) return;
            rig.Relax();
            // Motions get the share of the clip that has passed, not the time: 0.45 of 0.9 gives
            // 0.5. So one motion, such as UnitMotion.Shoot, fits clips of different lengths.
            motion(rig, time / length);
            rig.Settle();
        },
    };

    /// <summary>Abilities' views wait for events by their names, so each attack has all of them.</summary>
    private static Clip MakeAttack(string name, float length, Action<UnitRig, float> motion, int shots)
    {
        var clip = MakeClip(name, length, WrapMode.Once, motion);
        void At(float share, string what) => clip.Events.Add((share * length, Event, what));
        foreach (var what in _beginnings) At(0.35f, what);
        // Spreads the shots evenly from Release to Last: three fall on the start, the middle and
        // the end. A single shot is treated apart, as the divisor shots - 1 would be 0. With 0
        // shots there is no "fire" at all.
        for (var i = 0; i < shots; i++) At(shots == 1 ? UnitMotion.Release : UnitMotion.Release + (UnitMotion.Last - UnitMotion.Release) * i / (shots - 1), "fire");
        foreach (var what in _releases) At(UnitMotion.Release, what);
        for (var i = 0; i < 8; i++) At(UnitMotion.Release + 0.04f * i, $"attack_{i}");
        for (var i = 0; i < 5; i++) At(UnitMotion.Release + 0.06f * i, $"Hex_{i}");
        // With several shots, the "remaining" events come just after the last "fire", so that they
        // close the volley; "fire2" stays at 0.60 whatever the number.
        foreach (var what in new[] { "fire2", "fire_remaining", "fire2_remaining" }) At(what == "fire2" || shots == 1 ? 0.60f : UnitMotion.Last + 0.01f, what);
        foreach (var what in _endings) At(0.80f, what);
        // The groups above overlap in time, so they are put in order here. Sort isn't stable:
        // events with the same time may come in any order among themselves.
        clip.Events.Sort((a, b) => a.Time.CompareTo(b.Time));
        return clip;
    }

    /// <summary>Switches a flag off when its state begins, so that it counts once.</summary>
    private sealed class Clear(string flag) : StateBehaviour
    {
        /// <summary>
        /// The object belongs to the shared graph, so it changes only the Animator it is given and
        /// keeps nothing about a unit.
        /// </summary>
        public override void OnEnter(Animator a, StateInfo s) => a.Set(flag, false);
    }
}
