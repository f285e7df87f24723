
namespace KalnClient;

/// <summary>What a resource bar can count.</summary>
public enum ResourceBarContentType
{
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

public delegate void ManualResourceAnimationTriggerAnimation(ManualResourceAnimationTrigger trigger, Vector3 screenSpacePosition, Action? onAnimationFinished);

/// <summary>A gain that is held back from its counter until it flies there, once.</summary>
public sealed class ManualResourceAnimationTrigger(ResourceBarContentType resourceType, int amount, ManualResourceAnimationTriggerAnimation? animation)
{
    private ManualResourceAnimationTriggerAnimation? _animation = animation;

    public ResourceBarContentType ResourceType => resourceType;
    public int Amount => amount;

    /// <param name="onAnimationFinished">Is not called when the gain has flown before.</param>
    public void Execute(Vector3 screenSpacePositionToAnimateParticlesFrom, Action? onAnimationFinished = null)
    {
        var animation = _animation;
        _animation = null;
        animation?.Invoke(this, screenSpacePositionToAnimateParticlesFrom, onAnimationFinished);
    }
}
