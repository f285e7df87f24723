namespace KalnClient;

public sealed partial class BattlePassScreen;
