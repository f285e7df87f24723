/*
 * Carries an inbox item and counts by text key; either may be null.
 */
namespace KalnMeta;

public class SummonFromPortalResponseDto
{
    public DelayedRewardsInboxItem? inboxItem;
    public Dictionary<string, int>? mercyMisses;
}
