namespace KalnClient;

// The counters that each place of the resource bar can show. The values are those of ResourceBarContentType.
public enum ResourceBarSlot1 { Gold = 1 }

/// <summary>The second place shows what matters on the open page.</summary>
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
