/*
 * Checks that the ability and effect enums agree with the registered classes, in both directions:
 * a value must either build to something or be listed as having no rules, and a listed value must
 * build to nothing. Both sides of that comparison are texts made by the two Names helpers. The
 * remaining tests look names up in an AbilitiesDatabase and check what it returns for types
 * without rules, how often it logs them, and when two lookups share an object.
 */
namespace KalnBattle.Tests;

public class RegistrationTests
{
    /// <summary>Types without rules: names kept for content that is gone, was never made, or is only looked at.</summary>
    private static readonly HashSet<string> _withoutRules =
    [
        .. Names<ActiveAbilityType>(
            "UNUSED_1", "MS_14_Hero_2_Active", "Vuo_NPC_3_Active", "Vuo_NPC_3_Active2", "Mow_7_Primary", "Mow_7_Secondary", "SecretBoss_Active_1",
            "SecretBoss_Active_2", "SecretBoss_Active_3", "Aurvane_Hero_3_Active_1", "SecretFaction_Hero_1_Active_1", "SecretFaction_Hero_5_Active", "STRIPPED"),
        .. Names<TriggeredAbilityType>(
            "ElementalHealingAndImmunity", "FireRage", "SpiderWebDefenseBonus", "ImmunityAbility", "ShiftingSandsMovement", "ShadewalkerAbility",
            "HeavyWeaponExtraDamage", "UNUSED", "MS_14_Hero_2_Passive", "Unused", "Mow_7_Secondary", "UNUSED_1", "SecretBoss_Passive_1",
            "SecretBoss_Passive_2", "SecretBoss_Active_1_Attack", "SecretBoss_Active_2_Attack", "SecretBoss_Active_3_Attack", "SecretBoss_SideBattle_1",
            "SecretBoss_SideBattle_2", "Aurvane_Hero_3_Passive_1", "Aurvane_Hero_3_Active_1_Passive_1", "SecretFaction_Hero_1_Passive_1",
            "SecretFaction_Hero_5_Passive", "SecretBoss_Active_3_Visual", "TestBlank", "STRIPPED"),
        .. Names<EffectType>(
            "None", "FireImmunity", "Test_SimulatedEffect", "Test_Mock", "WeaversOfFate", "ArcaneShield", "UNUSED", "UNUSED_10", "UNUSED_12", "UNUSED_6",
            "Boss8_Mini_2_2", "NotUsed", "UNUSED_13", "vuo_npc_effect1", "vuo_npc_effect2", "Mow_7_Primary", "Mow_7_Secondary1", "Mow_7_Secondary2",
            "SecretBoss_Active_1_PendingAttack", "SecretBoss_Active_1_PendingTarget", "SecretBoss_Active_2_PendingAttack",
            "SecretBoss_Active_2_PendingTarget_1", "SecretBoss_Active_2_PendingTarget_2", "SecretBoss_Active_3_PendingAttack",
            "SecretBoss_Active_3_PendingTarget", "SecretBoss_Active_3_ExtraBlockChance", "Aurvane_Hero_3_Passive_1_1", "Aurvane_Hero_3_Passive_1_2",
            "Aurvane_Hero_3_Passive_1_3", "Aurvane_Hero_3_Active_1_1", "SecretBoss_SideBattle_1", "SecretBoss_SideBattle_2",
            "SecretFaction_Hero_1_Passive_1", "SecretFaction_Hero_5_Passive_1", "STRIPPED"),
    ];

    /// <summary>Abilities and effects that no class carries.</summary>
    private static string[] Missing { get; } =
    [
        .. Names<ActiveAbilityType>(type => Registrations.All.Build(type) == null),
        .. Names<TriggeredAbilityType>(type => Registrations.All.Build(type) == null),
        .. Names<EffectType>(type => Registrations.All.Build(type) == null),
    ];

    /// <summary>
    /// A new enum value without a class fails here until it gets one or its name is added to
    /// _withoutRules.
    /// </summary>
    [Fact]
    public void EveryAbilityAndEffectHasItsClasses()
    {
        Assert.Empty(Missing.Except(_withoutRules));
        Assert.Empty(Registrations.All.MissingClasses);
    }

    /// <summary>
    /// The other direction keeps the list from going stale: once a listed type gets a class, its
    /// name has to be taken out.
    /// </summary>
    [Fact]
    public void NothingCarriesWhatHasNoRules() => Assert.Empty(_withoutRules.Except(Missing));

    /// <summary>
    /// These types are registered with no parts and build to an empty list. That differs from null,
    /// which counts as missing and would fail the assertion too.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.None)]
    [InlineData(TriggeredAbilityType.AirshipStrike)] // an attack does it all
    [InlineData(TriggeredAbilityType.Drunk)] // the content's brewers are, and others ask for it
    public void AnAbilityMayHaveNoPart(TriggeredAbilityType type) => Assert.Empty(Registrations.All.Build(type)!);

    [Fact]
    public void ATypeWithoutRulesIsToldOnceAndDoesNothing()
    {
        var battle = new Battle();
        // The fake logger records its calls, which lets the test count messages as well as read
        // them.
        var log = Fake<KalnCore.IKalnLogger>.New();
        var abilities = new AbilitiesDatabase(battle.State);
        // The database is set up by hand to give it this logger. The other services may be null as
        // long as the lookups below do not reach them.
        abilities.Init(battle.Configuration.Abilities, battle.DSL, null!, log.Object, null!, null!, null!, null!, null!);
        var ability = Assert.IsType<NoneAbility>(abilities.GetActive(ActiveAbilityType.UNUSED_1));
        // The second lookup must return the object made by the first, and the single log entry
        // below shows that it is not reported again.
        Assert.Same(ability, abilities.GetActive(ActiveAbilityType.UNUSED_1));
        // None is an ordinary request for no ability and must not add a message; the next line
        // would find two calls if it did.
        abilities.GetActive(ActiveAbilityType.None);
        Assert.StartsWith("Can not load ActiveAbility.", (string)Assert.Single(log.Calls).Arguments[0]!);
        Assert.Same(abilities.GetTriggered(TriggeredAbilityType.TestBlank), abilities.GetTriggered(new TriggeredAbilityConfigId(TriggeredAbilityType.TestBlank)));
        // Skips the entry for the active ability. The two lookups of TestBlank, by type and by
        // config id, leave one message between them.
        Assert.StartsWith("Can not load TriggeredAbility for TestBlank.", (string)Assert.Single(log.Calls[1..]).Arguments[0]!);
    }

    [Fact]
    public void EachTypeAndVariantHasObjectsOfItsOwn()
    {
        var battle = new Battle();
        // The range is set for PrecisionShot, before the database is taken from the runner, and is
        // read back below through PrecisionShot_Aim, which therefore uses the constants of the
        // other type.
        battle.Configuration.Abilities.Add(ActiveAbilityType.PrecisionShot, new AbilityConfiguration(AbilityConstantType.range, 7));
        var abilities = battle.Runner.AbilitiesDatabase;
        var (red, blue) = (abilities.GetActive(ActiveAbilityType.DragonCryRed), abilities.GetActive(ActiveAbilityType.DragonCryBlue));
        // The two cries share a class but not an object, so state kept in one does not show in the
        // other.
        Assert.Equal((red.GetType(), false), (blue.GetType(), ReferenceEquals(red, blue)));
        Assert.NotSame(Help("a"), Help("b"));
        Assert.Same(Help("a"), Help("a"));
        Assert.Equal(7, abilities.GetConfig(ActiveAbilityType.PrecisionShot_Aim).GetNumberConstant(AbilityConstantType.range));

        // Builds a new id on each call, so getting the same list twice depends on the type and
        // variant and not on the id object.
        List<ITriggeredAbility> Help(string variant) => abilities.GetTriggered(new TriggeredAbilityConfigId(TriggeredAbilityType.EnvFactionSummons, variant));
    }

    /// <summary>
    /// Parsing makes a misspelt or removed name throw while the static list is built, instead of
    /// leaving an entry that matches nothing. The enum's name goes in front because names such as
    /// UNUSED_1 occur in more than one enum.
    /// </summary>
    private static IEnumerable<string> Names<T>(params string[] names) where T : struct, Enum => names.Select(name => $"{typeof(T).Name}.{Enum.Parse<T>(name)}");

    /// <summary>
    /// Goes through the values of the enum itself, so a newly added one is covered without a change
    /// here.
    /// </summary>
    private static IEnumerable<string> Names<T>(Func<T, bool> include) where T : struct, Enum =>
        Enum.GetValues<T>().Where(include).Select(type => $"{typeof(T).Name}.{type}");
}
