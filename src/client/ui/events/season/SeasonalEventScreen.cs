namespace KalnClient;

public sealed partial class SeasonalEventScreen;
