import '../localnet/bench';
