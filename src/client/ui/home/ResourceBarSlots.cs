namespace KalnClient;

// What each place of the resource bar can count. The values are those of ResourceBarContentType.
public enum ResourceBarSlot1 { Gold = 1 }

/// <summary>What matters on the page that is open.</summary>
public enum ResourceBarSlot2
{
    RaidTicket = 2,
    Requisitions = 3,
    ItemAscension = 7,
    AbilityToken = 8,
    GuildCredits = 10,
    UnitResetToken = 12,
    ElderShopCurrency = 13,
    GuildWarCurrency = 15,
}

public enum ResourceBarSlot3 { Stamina = 4, Dust = 5, MachinesOfWarAmmo = 16 }

public enum ResourceBarSlot4 { Gems = 0 }
