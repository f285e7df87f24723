/*
 * Builds the tables of numbers by which the computer scores attacks and places, keyed first by
 * utility and then by the name of a weight. Create puts the table from CreateDefault under the
 * Default key, while CreateCareful returns a separate collection that holds only the Safety
 * weights and is not merged into the other one here. A utility receives its own inner table
 * through Init in BaseUtility and looks the numbers up by name, so the strings here and those in
 * the utilities have to agree exactly. No state is kept between calls: the methods build new
 * objects each time, and only constants are shared.
 */
namespace KalnBattle.AI;

/// <summary>
/// The weights of a battle whose configuration has none. An attack is worth up to 150, one that surely kills more than any that may, and an
/// ability is used when it is worth more than 10; what a passive ability likes or dislikes about a place only decides between places that
/// are otherwise equal.
/// </summary>
public static class BuiltInUtilities
{
    /// <summary>
    /// Both are small beside the -100 that a tile of distance to the closest enemy costs, which is
    /// what keeps them tie-breakers. They are not symmetric: where the scores are added up, one
    /// Dislike outweighs two Likes (10 + 10 - 25 = -5), and a third Like tips the sum back to 5.
    /// Raising Like shifts that balance for a long list of entries at once, and it also lowers the
    /// one entry that is written as -Like, ArcScourge_AdjacentMechanicalUnits. An entry that needs
    /// its own strength therefore gets a literal number, as BARBEDOVIPOSITOR_DefinitelyKill does
    /// with 30.
    /// </summary>
    const int Like = 10, Dislike = -25;

    /// <summary>To stand in fire is worse than to stay a step farther from the enemy.</summary>
    const int Burning = -110;

    /// <summary>A new table.</summary>
    public static UtilitiesConfiguration Create() => new() { [UtilityConfigCollectionType.Default] = CreateDefault() };

    /// <summary>What counts besides for units that are led with care.</summary>
    public static UtilitiesConfigCollection CreateCareful() => new()
    {
        [UtilityType.Safety] = new() { ["Harm"] = -100, ["Death"] = -150, ["FirstAid"] = 100 },
    };

    /// <summary>
    /// The numbers only have a meaning relative to each other, so check a changed one against the
    /// -100 per tile of distance. For example, where scores are added, a capture point (60) and a
    /// supply crate (30) make 90 and do not pay for one step away from the enemy, but with a shrub
    /// (25) they make 115 and do. MoltenForm_ResistFireTiles is -Burning, or 110, so that it
    /// cancels the -110 for Fire; keep the two tied. A weight name is matched as text: a name that
    /// no entry has yields 0 without an error, so rename a key only together with its reader.
    /// </summary>
    static UtilitiesConfigCollection CreateDefault() => new()
    {
        // Without it nobody approaches anybody.
        [UtilityType.MinDistanceToClosestEnemy] = new() { ["PerTileDistance"] = -100 },
        [UtilityType.KillUnit] = new() { ["PossibleKill"] = 50, ["DefinitelyKill"] = 200 },
        [UtilityType.SpareFriends] = new() { ["Hurt"] = -150, ["PossibleKill"] = -250, ["DefinitelyKill"] = -500 },
        [UtilityType.OverkillUnit] = new() { ["PossibleOverkill"] = 5, ["DefinitelyOverkill"] = 10 },

        // In percent of what a unit would be worth.
        [UtilityType.DislikeObjects] = new() { ["Object"] = 50 },
        [UtilityType.DislikeEnvironmentUnits] = new() { ["EnvironmentUnit"] = 50 },

        [UtilityType.Elevation] = new() { ["Multiplier"] = 10, ["LowestElevation"] = -5, ["HighestElevation"] = 5 },
        [UtilityType.RangedAdjacentEnemy] = new() { ["HasAdjacentEnemy"] = -50 },
        [UtilityType.TileEffects] = new()
        {
            ["FirstAidHeal"] = 20, ["DryBush_DefenseBonus"] = 20, ["Shrub_BonusDefense"] = 25, ["Trench"] = 25, ["LightCover"] = 25,
            ["Fire"] = Burning, ["Ice"] = -25, ["SpiderWeb"] = -25, ["Thorns_DefenseReduction"] = -25, ["TargetingProtocols_PendingAttack"] = -40,
        },
        [UtilityType.AddedTileEffects] = new()
        {
            ["Fire"] = 1, ["Ice"] = 1, ["SpiderWeb"] = 1, ["Unit_on_Fire"] = 10, ["Unit_on_Ice"] = 1, ["Unit_on_SpiderWeb"] = 1,
            ["Friend_on_Fire"] = -50,
        },
        [UtilityType.MaxDistanceToUnitTile] = new() { ["ClosestTile"] = 400, ["FarthestTile"] = 700 },
        [UtilityType.MaxDistanceToEnemies] = new() { ["ClosestEnemy"] = 400, ["FarthestEnemy"] = 700 },
        [UtilityType.TilePendingBlockableSummon] = new() { ["EnemySummon"] = 25, ["FriendlySummon"] = -25 },
        [UtilityType.SteppableUnit] = new()
        {
            ["SupplyCrate"] = 30, ["Landmine"] = -50, ["EnemySteppableUnit"] = 20, ["FriendlySteppableUnit"] = -20, ["EnemyDecoy"] = 20, ["FriendlyDecoy"] = -20,
            ["SpikyStingOnMovementTile"] = -25, ["LifeBlossomOnMovementTileHeal"] = 30, ["LifeBlossomOnMovementTileDamage"] = -25,
        },
        [UtilityType.CapturePoint] = new() { ["heroes_on_capture_points"] = 60, ["summons_dislike_capture_points"] = -20 },
        [UtilityType.EnemyOnTerritoryTile] = new() { ["EnemyOnTerritoryTile"] = 30 },
        [UtilityType.PowerUp] = new() { ["summons_dislike_tiles_with_powerups"] = -30 },
        [UtilityType.Contaminated] = new() { ["AffectedUnit"] = -25 },
        [UtilityType.SingleAdjacency] = new() { ["IsNotRanged"] = 20, ["IsRanged"] = 10 },

        // What also strikes those beside its target is worth staying a step behind.
        [UtilityType.KeepApart] = Each(-120,
            ActiveAbilityType.FragBomb, ActiveAbilityType.PlasmaGrenade, ActiveAbilityType.Klunkbomb, ActiveAbilityType.ExplosivePresents,
            ActiveAbilityType.HeroicFusillade, ActiveAbilityType.HadesAutocannons, ActiveAbilityType.HammerOfWrath, ActiveAbilityType.FestrangMortar,
            ActiveAbilityType.HeraldOfTheApocalypse, ActiveAbilityType.ReapingScythe, ActiveAbilityType.SkarvelVrazz, ActiveAbilityType.BladeOfOstrevan,
            ActiveAbilityType.CrushingClaws, ActiveAbilityType.ReapingTalons, ActiveAbilityType.DeathScream, ActiveAbilityType.MultiThreatEliminator,
            ActiveAbilityType.Rensketh, ActiveAbilityType.BrazierOfHolyFire, ActiveAbilityType.GarrotvineCannon, ActiveAbilityType.QuiravelMissile,
            ActiveAbilityType.BrunhalRocketLauncher),

        // Single abilities.
        [UtilityType.BioMinefield_MoveTowardsTarget] = new() { ["PerTileDistance"] = -100 },
        [UtilityType.MasterOfTheTutelaries_MoveTowardsTarget] = new() { ["PerTileDistance"] = -100 },
        [UtilityType.DevoutPush_AdjacentRangedEnemies] = new() { ["DEVOUTPUSH_AdjacentRangedEnemy"] = 30, ["DEVOUTPUSH_AdjacentMeleeEnemy"] = 10 },
        [UtilityType.RammingSpeed_MostAdjacentEnemies] = new() { ["RAMMINGSPEED_AdjacentEnemy"] = 20 },
        [UtilityType.RK36SniperDroneSquad_ClosestToParent] = new()
        {
            ["RK36SniperDroneSquad_AdjacentToParent"] = 30, ["RK36SniperDroneSquad_NoAdjacentEnemy"] = 50, ["RK36SniperDroneSquad_AdjacentToVuo"] = Like,
            ["RK36SniperDDroneSquad_InRangeOfStructuralAnalyser"] = Like, ["RK36SniperDDroneSquad_InRangeOfDefenderOfTheCommonWeal"] = Like,
        },
        [UtilityType.EarlyWarningOverride_SpawnSummon] = new()
        {
            ["EarlyWarningOverride_AdjacentEnemy"] = Like, ["EarlyWarningOverride_AdjacentVuoFriends"] = Like,
        },
        [UtilityType.PsychicFortress] = new() { ["AdjacentFriendly"] = Like },
        [UtilityType.BodjitForceField] = new() { ["AdjacentFriendly"] = Like },
        [UtilityType.DefenderOfTheCommonWeal] = new() { ["PerUnitWithAbilityInRange"] = Like },
        [UtilityType.SaviorProtocols] = new() { ["PerUnitWithAbilityInRange"] = Like },
        [UtilityType.AdjacentToadstool] = new() { ["AdjacentToadstool"] = Dislike },
        [UtilityType.TreeAncientHeal] = new() { ["AdjacentTreeAncient"] = Like },
        [UtilityType.RoyalGuard_AvoidAdjacentEnemies] = new() { ["AdjacentEnemy"] = Dislike },
        [UtilityType.SwornProtector_AvoidAdjacentEnemies] = new() { ["AdjacentEnemy"] = Dislike },
        [UtilityType.MoltenForm] = new() { ["MoltenForm_ResistFireTiles"] = -Burning, ["MoltenForm_AvoidHealingTiles"] = Dislike },
        [UtilityType.PraxillaImperatives_AttractMechanicals] = new() { ["Marshal_AttractMechanicals"] = Like },
        [UtilityType.EchoesFromTheVoid_FriendliesAvoidGhost] = new() { ["GhostTile"] = -50 },
        [UtilityType.Phantasm_AvoidFriendlyPhantasm] = new() { ["Phantasm_AvoidFriendlyPhantasm"] = -50 },
        [UtilityType.DecoysAndMisdirection_AttractToDecoys] = new() { ["DecoysAndMisdirection_FriendlyVKCLikeDecoys"] = 30 },
        [UtilityType.OptimizedGait_AdjacentFriends] = new() { ["OptimizedGait_AdjacentFriends"] = Like },
        [UtilityType.TanglithNet_FirstAttack] = new() { ["TANGLITHNET_AdjacentActiveEffect"] = Dislike },
        [UtilityType.HypersensoryAbilities_BonusForFirstAttack] = new() { ["HypersensoryAbilities_BonusForFirstAttack"] = Like },

        // What playbooks read.
        [UtilityType.TriggeredAbilities] = new()
        {
            ["AggressiveOnslaught_PerFreeTileAfterCharge"] = Like, ["ARCHCONTAMINATOR_AdjacentEnemy"] = Like, ["BARBEDOVIPOSITOR_DefinitelyKill"] = 30,
            ["BARBEDOVIPOSITOR_PossibleKill"] = 15, ["BLADESPIN_LikesAdjacentEnemy"] = Like, ["BLADESPIN_LikesAdjacentEnemyInDarknessAdditionally"] = Like,
            ["BODJITFORCEFIELD_AdjacentFriend"] = Like, ["BURNEDBYLIGHT_LikeDarkness"] = Like, ["CAMOCLOAK_LightCover"] = Like,
            ["CAMOUFLAGE_Grass"] = Like, ["CAMOUFLAGE_LikeShrubsAndDryBushes"] = Like, ["CLOSECOMBATWEAKNESS_PerAdjacentEnemy"] = Dislike,
            ["COSMICHORROR_StepOnDecoyToAttack"] = Like, ["CloudOfFlies_LikesContamination"] = Like,
            ["CrimsonPriest_AdjacentDamagedNonMechanicalFriend"] = Like, ["CrimsonPriest_AdjacentNonMechanicalFriend"] = Like,
            ["CursedPlagueBell_AdjacentChaosFriend"] = Like, ["CursedPlagueBell_AdjacentPsychicEnemy"] = Like, ["DRAWFIRE_AdjacentFriend"] = Like,
            ["DefenderOfTheCommonWeal_AdjacentFriend"] = Like, ["EGGLAYER_DislikeStaying"] = Dislike, ["EXPLOSIBEMALADIES_AdjacentChoasMeleeFriend"] = Like,
            ["EXPLOSIBEMALADIES_AdjacentRangedFriend"] = Like, ["ElectroShock_TargetHasAdjacentEnemy"] = Like, ["FABRICATORCLAWARRAY_AdjacentFriend"] = Like,
            ["FIREOFABSOLUTION_AdjacentEnemy"] = Like, ["FIRSTAMONGTRAITORS_SurroundingChaosFriend"] = Like,
            ["FearedInterrogator_AdjacentUBFriend"] = Like, ["GuardianOrganism_AdjacentFriend"] = Like, ["HARMONIZE_HasAdjacentHarmonizeFriend"] = Like,
            ["HATEFULASSAULT_AdjacentEnemyDefault"] = Like, ["HATEFULASSAULT_AdjacentEnemyRanged"] = 15, ["HelveriBanner_NearbyFriend"] = Like,
            ["HestovarTrimmet_AdjacentRiggomant"] = Like, ["INSPIRINGPRESENCE_AdjacentFriend"] = Like, ["LETHALMIASMA_AdjacentEnemy"] = Like,
            ["LIFEBLOSSOM_DislikeStaying"] = Dislike, ["LIFEWARDS_AdjacentToAmarielle"] = Like, ["LIVINGLIGHTNING_AdjacentEnemy"] = Like,
            ["LegacyOfCombat_LikesAdjacentEnemies"] = Like, ["MARTIALAPOTHEOSIS_AdjacentEnemy"] = Like, ["MEDICUSVERIMONT_AdjacentFriend"] = Like,
            ["MEDIVARK_AdjacentFriend"] = Like, ["NOMNOM_LikesAdjacentEnemySummon"] = Like, ["NOMNOM_LikesAdjacentFriendlySummon"] = Like,
            ["PEHENSILEPINCERTAIL_AdjacentFriend"] = Like, ["PRIORITYRECLAMATION_LikesAdjacentCrate"] = Like, ["PSYCHICFORTRESS_AdjacentFriend"] = Like,
            ["RADZONECORPS_LikesContamination"] = Like, ["RELENTLESSMARCH_AdjacentFriend"] = Like, ["RIGHTEOUSREPUGNANCE_AdjacentEnemy"] = Like,
            ["RITESOFBATTLE_AdjacentFriend"] = Like, ["RUNSAROUND_AdjacentEnemy"] = Dislike, ["RUNSAWAY_AdjacentEnemy"] = Dislike,
            ["RadSaturation_AdjacentMarshals"] = Like, ["SAVIORPROTOCOLS_AdjacentVuoFriend"] = Like, ["SAVIORPROTOCOLS_AdjacentVuoParent"] = Like,
            ["SAVIORPROTOCOLS_MarkedTarget"] = Like, ["SHOCKASSAULT_AdjacentSummon"] = Like, ["SHOTSQUALL_AdjacentEnemies"] = Like,
            ["SPIRITUALLDEADER_AdjacentDecoy"] = Like, ["SPOTTER_FriendlyAffectedUnitInRange"] = Like, ["SUPPRESSIVEFIRE_TargetWithOverwatch"] = Like,
            ["SerathonsBlessing_DislikesRiggomant"] = Dislike, ["SerathonsBlessing_LikePreCalibratedPurgeSolution"] = Like,
            ["StandVigil_SurroundingFriend"] = Like, ["TAINTEDMEDIVARK_AdjacentChaosFriend"] = Like, ["TAKETHIS_AdjacentFriend"] = Like,
            ["TWYRRAOSTELLE_AdjacentAliveSummon"] = Like, ["TWYRRAOSTELLE_FreeAdjacentHex"] = 5, ["UNBRIDLEDCARNAGE_AdjacentExplosive"] = Like,
            ["VASTREEL_AdjacentUBFriend"] = Like, ["VengeanceForTheSerathon_LikesAdjacentMechanical"] = Like,
        },
        [UtilityType.UnitSpecificBehaviours] = new() { ["Gavrusk_DamageToThessiksBonusPct"] = 50 },
        [UtilityType.ActiveAbilities] = new()
        {
            ["ArcScourge_AdjacentEnemies"] = Like, ["ArcScourge_AdjacentMechanicalUnits"] = -Like, ["BloodChalice_AdjacentDamagedNonMechanicalFriend"] = Like,
            ["CultDemagogue_FriendlyDecoysAndNeophytes"] = Like, ["FestrangMortar_AdjacentEnemy"] = Like, ["LightOfCaldreth_FullHealthFriendlyUnits"] = Like,
            ["MIGHTFROMBELOW_ExistingAdjacentDecoy"] = Like, ["MomentShackle_AdjacentEnemy"] = Like, ["TwistedScience_ExtraDamageUtility"] = Like,
            ["TwistedScience_ExtraHpUtility"] = Like,
        },
    };

    /// <summary>
    /// Gives the same weight to a list of abilities, with the name of the enumeration member as the
    /// key. That is the form which GetUtilityValues in BaseUtility parses back into members when
    /// its prefix is empty: FragBomb with -120 becomes the entry "FragBomb" = -120. Since the key
    /// comes from the member itself, renaming the member in code renames the key too, unlike the
    /// literal strings above. The -120 passed for KeepApart lies between one and two tiles of
    /// distance (-100 and -200), so where scores are added it justifies staying one step behind but
    /// not two.
    /// </summary>
    static UtilityConfig Each(int weight, params ReadOnlySpan<ActiveAbilityType> abilities)
    {
        // A new table for each call, so the caller can change the result without touching another
        // one. Init in BaseUtility keeps the reference that it is given, which means that a table
        // shared between utilities would carry a later change to all of them. The loop assigns by
        // key, so an ability that is listed twice just gets the same weight again. With no
        // abilities the table stays empty, and a utility that needs weights then counts as
        // neutral.
        var config = new UtilityConfig();
        foreach (var ability in abilities) config[ability.ToString()] = weight;
        return config;
    }
}
