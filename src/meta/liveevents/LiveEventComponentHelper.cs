/*
 * Turns a kind name from the server into an object of the matching class, for modules and for
 * event configurations. The two sealed converters at the end only supply a JSON member name and a
 * factory; their shared base reads the kind, calls that factory and lets JsonTree fill the result.
 * ParseDtoData is the other way in, for callers that already know the kind and hold the module as
 * JSON text, and it ends in Fill. Both ways meet in the two static tables, so a new kind needs an
 * entry there, or it is read as one of the Unknown classes.
 */
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Knows the class for each kind of module and of configuration.</summary>
public static class LiveEventComponentHelper
{
    /// <summary>
    /// Holds factories instead of objects, because each caller fills and keeps its own module. One
    /// shared instance would mix the data of different events.
    /// </summary>
    private static readonly Dictionary<LiveEventModuleType, Func<LiveEventProgressionDataModule>> _modules = new()
    {
        [LiveEventModuleType.OfferProduct] = () => new OfferEventModuleData(),
        [LiveEventModuleType.BattleEndReward] = () => new GameModeExtraRewardEventModuleData(),
        [LiveEventModuleType.HeroReleaseEvent] = () => new HeroReleaseEventModuleData(),
        [LiveEventModuleType.LinearHeroEvent] = () => new LinearHeroEventModuleData(),
        [LiveEventModuleType.SyncPvpEvent] = () => new SyncPvpEventModuleData(),
        [LiveEventModuleType.ProgressRewardsEventModule] = () => new TieredProgressRewardsEventModuleData(),
        [LiveEventModuleType.StaminaEventModule] = () => new StaminaEventModuleData(),
        [LiveEventModuleType.BattlePassEventModule] = () => new BattlePassEventModuleData(),
        [LiveEventModuleType.QuestState] = () => new QuestsEventModuleData(),
        [LiveEventModuleType.LegendaryHeroEvent] = () => new LegendaryHeroEventDataModule(),
        [LiveEventModuleType.ShopEvent] = () => new ShopEventModuleData(),
        [LiveEventModuleType.SeasonalEvent] = () => new SeasonalEventModuleData(),
        [LiveEventModuleType.WelcomeBack] = () => new WelcomeBackEventData(),
        [LiveEventModuleType.GuildWarEvent] = () => new GuildWarsEventModuleData(),
        [LiveEventModuleType.GuildWarPrep] = () => new GuildWarsPreparationEventModuleData(),
        [LiveEventModuleType.MowEvent] = () => new MachinesOfWarEventModuleData(),
        [LiveEventModuleType.UnitsState] = () => new UnitsStateEventModuleData(),
        [LiveEventModuleType.RewardModifier] = () => new RewardModifierEventModuleData(),
        [LiveEventModuleType.Survival] = () => new SurvivalEventModuleData(),
        [LiveEventModuleType.SummoningPortalEvent] = () => new SummoningPortalEventModuleDataDto(),
        [LiveEventModuleType.GameModifier] = () => new ModifierEventModuleData(),
        [LiveEventModuleType.Tracker] = () => new TrackerEventModuleData(),
        [LiveEventModuleType.HomeScreenEvent] = () => new HomeScreenEventModuleData(),
        [LiveEventModuleType.CampaignEvent] = () => new CampaignEventModuleData(),
        [LiveEventModuleType.LoyaltyProgram] = () => new LoyaltyProgramEventModuleData(),
    };

    /// <summary>
    /// Keyed by a different enum from the modules, with different numbers: the battle pass is 6
    /// here and 8 there. Casting one enum to the other would pick the wrong class.
    /// </summary>
    private static readonly Dictionary<LiveEventConfigDataType, Func<LiveEventConfigDataDto>> _configs = new()
    {
        [LiveEventConfigDataType.HeroReleaseEvent] = () => new HeroReleaseEventConfigDataDto(),
        [LiveEventConfigDataType.LinearHeroEvent] = () => new LinearHeroEventConfigDataDto(),
        [LiveEventConfigDataType.SyncPvpEvent] = () => new SyncPvpEventConfigDataDto(),
        [LiveEventConfigDataType.BattlePass] = () => new BattlePassEventConfigDataDto(),
        [LiveEventConfigDataType.LegendaryHeroEvent] = () => new LegendaryHeroEventConfigDataDto(),
        [LiveEventConfigDataType.MowEvent] = () => new MachineOfWarEventConfigDataDto(),
    };

    /// <summary>
    /// A kind without an entry gives a null factory, and the ?? turns that into an unknown module,
    /// so callers get an object in either case. LinearBattleCollection, for example, has no entry
    /// and ends up here as UnknownEventModuleData.
    /// </summary>
    public static LiveEventProgressionDataModule CreateModuleData(LiveEventModuleType type) => _modules.GetValueOrDefault(type)?.Invoke() ?? new UnknownEventModuleData();
    /// <summary>
    /// Offer and BattleEndReward are kinds of configuration without an entry, so they give the
    /// unknown class, just as Unknown itself does.
    /// </summary>
    public static LiveEventConfigDataDto CreateConfigData(LiveEventConfigDataType type) => _configs.GetValueOrDefault(type)?.Invoke() ?? new UnknownLiveEventConfigDataDto();

    /// <summary>Reads a module as the server sends it. Offers have another form there and are returned as unknown.</summary>
    public static LiveEventProgressionDataModule ParseDtoData(LiveEventModuleType type, string json)
    {
        // Returns before the text is looked at. CreateModuleData would give an
        // OfferEventModuleData for this kind, and Fill would then try to press the server's other
        // form into it.
        if (type == LiveEventModuleType.OfferProduct) return new UnknownEventModuleData();
        // The class follows from the argument alone; a kind named inside the JSON has no influence
        // on the choice.
        LiveEventProgressionDataModule module = CreateModuleData(type);
        // Populates the object that was just made, so the class chosen above stays. Deserializing
        // by the abstract base class would go through the converter and choose again.
        Fill(module, json);
        return module;
    }

    /// <summary>Reads JSON into an object. Values that this version can't read are skipped, and a null leaves the object's own default.</summary>
    public static void Fill(object record, string json) => JsonConvert.PopulateObject(json, record, new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        Error = (_, error) =>
        {
            // Marks the error as dealt with, so that reading goes on after the bad value instead
            // of throwing. The member concerned keeps what it had before.
            error.ErrorContext.Handled = true;
            // The handler can run again for the objects that enclose the failing one. Comparing
            // with the original object logs an error only at the level where it arose.
            if (error.CurrentObject == error.ErrorContext.OriginalObject)
            {
                // Names the class that is really being filled, since the parameter itself is only
                // an object.
                QMLogger.LogError($"{record.GetType().Name} of the server is not readable: {error.ErrorContext.Error.Message}", LogTopic.LiveEvent);
            }
        },
    });
}

/// <summary>Reads objects whose class depends on the name of their kind, ignoring case. Writing needs no special treatment.</summary>
public abstract class LiveEventRecordJsonConverter<TEnum, T>(string kindMember, Func<TEnum, T> create) : JsonConverter where TEnum : struct, Enum where T : class
{
    /// <summary>
    /// With false here the serializer writes these objects in its normal way and does not call
    /// WriteJson, which is why that method may simply throw.
    /// </summary>
    public override bool CanWrite => false;
    public override bool CanConvert(Type objectType) => typeof(T).IsAssignableFrom(objectType);
    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        // A JSON null stays null and does not become an unknown module or configuration.
        if (reader.TokenType == JsonToken.Null) return null;
        // A request for a concrete subclass creates just that class and ignores the kind; only a
        // request for the base class T looks at it. A kind that is missing or not a name of the
        // enum becomes default, which is Unknown in both enums used here. So "battlepass" as
        // eventType gives a BattlePassEventConfigDataDto, and an unheard-of name gives the unknown
        // configuration.
        return JsonTree.Read(reader, serializer, json => objectType != typeof(T) ? Activator.CreateInstance(objectType)
            : create(Enum.TryParse(json[kindMember]?.ToString(), ignoreCase: true, out TEnum kind) ? kind : default));
    }
}

public sealed class LiveEventProgressionDataComponentJsonConverter()
    : LiveEventRecordJsonConverter<LiveEventModuleType, LiveEventProgressionDataModule>("type", LiveEventComponentHelper.CreateModuleData);

public sealed class LiveEventConfigDataJsonConverter()
    : LiveEventRecordJsonConverter<LiveEventConfigDataType, LiveEventConfigDataDto>("eventType", LiveEventComponentHelper.CreateConfigData);
