/*
 * Defines the counters of the resource bar, converts between them and the player's resources, and
 * carries a gain that is to fly to its counter. Both conversions read one table, the one back to a
 * resource by searching its values. A ManualResourceAnimationTrigger holds the counter, the amount
 * and a delegate, which Execute hands the trigger itself.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The counters of the resource bar.</summary>
public enum ResourceBarContentType
{
    /// <summary>
    /// The slot enums repeat these numbers, such as 4 for Stamina in ResourceBarSlot3, so a changed
    /// number must be changed there too.
    /// </summary>
    Gems = 0,
    Gold = 1,
    RaidTicket = 2,
    Requisitions = 3,
    Stamina = 4,
    Dust = 5,
    HreCurrency = 6,
    ItemAscension = 7,
    AbilityToken = 8,
    LegendaryEventCurrency = 9,
    GuildCredits = 10,
    GuildXp = 11,
    UnitResetToken = 12,
    ElderShopCurrency = 13,
    SeasonalEventCurrency = 14,
    GuildWarCurrency = 15,
    MachinesOfWarAmmo = 16,
    GuildWarToken = 17,
    SpecialSummoningToken = 18,
    SummoningToken = 19,
}

/// <summary>
/// A number outside the ResourceType enum throws, while a defined resource without an entry in the
/// table gives null.
/// </summary>
public static class EnumExtensions
{
    /// <summary>
    /// No counter occurs twice here, so the search by counter has at most one result.
    /// </summary>
    private static readonly Dictionary<ResourceType, ResourceBarContentType> _counters = new()
    {
        [ResourceType.gems] = ResourceBarContentType.Gems, [ResourceType.gold] = ResourceBarContentType.Gold, [ResourceType.raidTicket] = ResourceBarContentType.RaidTicket,
        [ResourceType.dust] = ResourceBarContentType.Dust, [ResourceType.summoningToken] = ResourceBarContentType.SummoningToken, [ResourceType.hreCurrency] = ResourceBarContentType.HreCurrency,
        [ResourceType.legendaryEventCurrency] = ResourceBarContentType.LegendaryEventCurrency, [ResourceType.guildCredits] = ResourceBarContentType.GuildCredits,
        [ResourceType.guildXp] = ResourceBarContentType.GuildXp, [ResourceType.unitResetToken] = ResourceBarContentType.UnitResetToken,
        [ResourceType.elderShopCurrency] = ResourceBarContentType.ElderShopCurrency, [ResourceType.guildWarCurrency] = ResourceBarContentType.GuildWarCurrency,
        [ResourceType.guildWarToken] = ResourceBarContentType.GuildWarToken, [ResourceType.specialSummoningToken] = ResourceBarContentType.SpecialSummoningToken,
    };

    /// <returns>Null for a resource without a counter.</returns>
    public static ResourceBarContentType? ToResourceBarContentType(this ResourceType resourceType) =>
        !Enum.IsDefined(resourceType) ? throw new ArgumentOutOfRangeException(nameof(resourceType), resourceType, null) : _counters.TryGetValue(resourceType, out var counter) ? counter : null;

    /// <returns>Null for counters that don't show a resource.</returns>
    public static ResourceType? ToResourceType(this ResourceBarContentType resourceType)
    {
        // Both are in the table, so the search would find them: guildXp becomes GuildXp, but
        // GuildXp becomes null. ResourceBarWidget.TypeOf relies on its own cases for them.
        if (resourceType is ResourceBarContentType.GuildXp or ResourceBarContentType.UnitResetToken) return null;
        foreach (var (resource, counter) in _counters)
            if (counter == resourceType) return resource;
        return null;
    }
}

public delegate void ManualResourceAnimationTriggerAnimation(ManualResourceAnimationTrigger trigger, Vector3 screenSpacePosition, Action? onAnimationFinished);

/// <summary>A gain that its counter does not show until it has flown there. That happens once.</summary>
public sealed class ManualResourceAnimationTrigger(ResourceBarContentType resourceType, int amount, ManualResourceAnimationTriggerAnimation? animation)
{
    /// <summary>
    /// Null once Execute has run, or from the start when no animation was given.
    /// </summary>
    private ManualResourceAnimationTriggerAnimation? _animation = animation;

    public ResourceBarContentType ResourceType => resourceType;
    public int Amount => amount;

    /// <param name="onAnimationFinished">Called when the gain has arrived; not called when it had flown before.</param>
    public void Execute(Vector3 screenSpacePositionToAnimateParticlesFrom, Action? onAnimationFinished = null)
    {
        // The field is emptied before the call, so an Execute from within the animation does
        // nothing.
        var animation = _animation;
        _animation = null;
        // Without an animation onAnimationFinished is dropped; otherwise calling it is left to the
        // delegate.
        animation?.Invoke(this, screenSpacePositionToAnimateParticlesFrom, onAnimationFinished);
    }
}
